/*
 * Mounts a host that adopts a pane through `usePaneHost` and gets its component from
 * `usePageCode`, then lets the pane throw in one of three steps. Each run expects the message in
 * place of the page, mends the pane and taps the button, whose `retry` loads the component again.
 */
import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { usePage, usePageCode, usePaneHost } from '.'

it.each(['setup', 'draw', 'load'])(
  'a pane that throws in its %s gives way, and comes back on a retry',
  async (step) => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {})
    let broken = step
    function pass(now: string) {
      if (now === broken) throw new Error(now)
    }
    const Page = {
      render() {
        pass('draw')
        return 'page'
      },
      setup() {
        pass('setup')
        usePage({ onLoad: () => pass('load') })
      },
    }
    const Host = {
      setup() {
        usePaneHost((pane) => pane._onLoad({}))
        // `isAlone` answers false, so a retry after a throw builds the page again and doesn't go
        // on to `restart`.
        const { content, failure, load, retry } = usePageCode(
          async () => ({ default: Page }),
          () => false,
        )
        load()
        return () => (content.value ? h(content.value) : h('button', { onClick: retry }, failure.value))
      },
    }
    const { element } = mountComponent(Host, freshServices().services)
    await vi.waitFor(() => expect(element.textContent).toBe('页面出错了'))
    expect(error).toHaveBeenCalledWith(new Error(step))
    broken = ''
    element.querySelector('button')?.click()
    await vi.waitFor(() => expect(element.textContent).toBe('page'))
    error.mockRestore()
  },
)
