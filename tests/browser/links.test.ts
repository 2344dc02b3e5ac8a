/*
 * Checks when an address may receive the user's phone number and id in place of its placeholders.
 * Links arrive from shared addresses, notifications, scans and the server's own configuration, and
 * pass through pages that hand them on. A mocked outside site records which addresses it is really
 * asked for, so the tests judge by what left the app and not by what the app displays. The last
 * test covers addresses that must not be opened at all.
 */
import { type App, expect, test } from './app'
import { push } from './hands'

const ASKING = 'https://site.test/?p={_phone_}&u={_open_user_id_}'
/**
 * What a filled address looks like: eleven digits starting with 1, and an id behind `open-`.
 */
const FILLED = /^https:\/\/site\.test\/\?p=1\d{10}&u=open-\d+$/
/**
 * After a refusal the parameters stay, but empty, and no placeholder is passed on.
 */
const BLANK = 'https://site.test/?p=&u='

/**
 * Encodes the whole link, so links can be nested: each page decodes one layer and finds a complete
 * address for the next.
 */
const via = (page: string, link: string) => `${page}=${encodeURIComponent(link)}`
const host = (address: string) => via('/pages/home/webview?src', address)
const home = (link: string) => via('/pages/index?url', link)
const viewer = (link: string) => via('/pages_sub/image?src=%2Fstatic%2Fimage%2Fpost_good.png&url', link)

/** Signs in, plays the outside site, and gives the addresses that it was asked for. */
async function playSite(app: App, body = '') {
  // The caller gets this same array, which goes on filling as requests come in.
  const seen: string[] = []
  await app.page.route('https://site.test/**', (route) => {
    seen.push(route.request().url())
    return route.fulfill({ contentType: 'text/html', body })
  })
  await app.logIn()
  return seen
}

/** Changes the data of the server's answers to a path. */
const alter = (app: App, path: string, change: (data: { mine: Record<string, unknown> }) => void) =>
  app.page.route(`**${path}*`, async (route) => {
    // Fetches the real answer and changes its `data` in place, so the rest of the answer stays as
    // the server gave it.
    const json = await (await route.fetch()).json()
    change(json.data)
    await route.fulfill({ json })
  })

const question = (app: App) => app.page.getByRole('alertdialog').filter({ hasText: 'site.test' })
const mayUse = (app: App) => app.page.locator('iframe').getAttribute('allow')

// The third entry is an element to tap, for pages that follow the link only on a tap.
test.for<[string, string, string?]>([
  ['the web host', host(ASKING)],
  ['the home page', home(ASKING)],
  ['two home pages and the web host', home(home(host(ASKING)))],
  ['the image viewer', viewer(ASKING), 'img.picture'],
  ['the address list', via('/pages/me/address_list?c=1&url', `${ASKING}#`), '.address-place'],
])("a stranger's link through %s learns nothing when the user declines", async ([, link, tap], { app }) => {
  const seen = await playSite(app)
  await app.open(link)
  if (tap) await app.page.locator(tap).first().click()
  await question(app).getByText('不提供').click()
  // One entry means that the site was not asked before the question was answered.
  await expect.poll(() => seen).toEqual([BLANK])
  expect(await mayUse(app)).not.toContain('camera')
})

// Each row gives a way for an address to arrive while the app is already running.
test.for<[string, (app: App) => Promise<unknown>]>([
  ['a notification', (app) => push(app, ASKING)],
  [
    'a deep link',
    (app) => app.page.goto(new URL(via('/?link', via('velmora://open?url', ASKING)), app.page.url()).href),
  ],
  [
    'a scanned code',
    async (app) => {
      await push(app, 'scan://')
      await app.page.getByLabel('手动输入编码').fill(ASKING)
      await app.page.keyboard.press('Enter')
    },
  ],
])('an address from %s waits for the question, and going back declines', async ([, arrive], { app }) => {
  const seen = await playSite(app)
  await app.open()
  await app.page.locator('#J_menu').waitFor()
  await arrive(app)
  await question(app).waitFor()
  // Leaving the question by the history counts as a refusal: the site still opens, with both
  // parameters empty.
  await app.page.evaluate('history.back()')
  await expect.poll(() => seen).toEqual([BLANK])
})

test('a shared link is filled once the user agrees, and a reload asks again', async ({ app }) => {
  const seen = await playSite(app)
  await app.open(home(host(ASKING)))
  await question(app).getByText('同意提供').click()
  await expect.poll(() => seen).toEqual([expect.stringMatching(FILLED)])
  expect(await mayUse(app)).not.toContain('camera')
  await app.page.reload()
  // The consent does not outlive a reload, and until the new question is answered nothing more is
  // sent: `seen` still has one entry.
  await question(app).waitFor()
  expect(seen).toHaveLength(1)
})

test("the tenant's own link is filled without a question and may use the camera", async ({ app }) => {
  const seen = await playSite(app)
  // Put in place before the page opens, since the app reads this answer on loading. The viewer
  // link is the same as in the table above; what differs is that it comes from the server's
  // configuration and not from the address that was opened.
  await alter(app, '/api/app/config/template', ({ mine }) => {
    mine.login = { agree: [{ name: '会员协议', url: viewer(ASKING) }] }
  })
  await app.open('/pages/me/account')
  await app.page.getByText('会员协议').click()
  await app.page.locator('img.picture').click()
  await expect.poll(() => seen).toEqual([expect.stringMatching(FILLED)])
  expect(await mayUse(app)).toContain('camera')
})

// URL parsing strips leading blanks and removes line breaks, so the second address is a script
// too; %0A then ends the comment that its two slashes begin.
test.for(['javascript:parent.hit=1', ' java\nscript://%0Aparent.hit=1', 'data:text/html,hit'])(
  'the web host does not open %j',
  async (address, { app }) => {
    await app.open(host(address))
    await app.page.getByText('无法打开此网页').waitFor()
    // Apart from the message, no frame may exist that could have run the address.
    expect(await app.page.locator('iframe').count()).toBe(0)
  },
)
