import { expect, it } from 'vitest'
import { freshServices } from '../../../tests/support/services'

it.each([
  [undefined, 'https://test1.example'],
  ['1', 'https://test2.example'],
  ['2', 'http://product.example'],
  ['-1', 'http://product.example'],
])('sends a test build with the chosen line %s to %s', (chosen, url) => {
  const { CONFIG } = freshServices({
    stored: chosen ? { test_url_index: chosen } : {},
    config: {
      isOnline: false,
      product_url: 'http://product.example',
      test_url: [
        { name: 'test1', url: 'https://test1.example' },
        { name: 'test2', url: 'https://test2.example' },
        { name: '正式环境', url: 'http://product.example' },
      ],
    },
  }).services
  expect(CONFIG.getBaseUrl()).toBe(url)
  expect(CONFIG.getBaseUrl(true)).toBe(url.replace('http', 'ws'))
  CONFIG.isOnline = true
  expect(CONFIG.getBaseUrl()).toBe('http://product.example')
})
