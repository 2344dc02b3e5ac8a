/*
 * Runs a test build's CONFIG against a stored line index, then builds the user agent for odd phone
 * models. Index 2 and -1 both end at the product address: the first is the last entry of the list,
 * while test_url[-1] finds nothing and falls back.
 */
import { expect, it } from 'vitest'
import { freshServices } from '../../../tests/support/services'
import { createConfig } from '.'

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
  // Replacing only the leading "http" turns "https" into "wss" too.
  expect(CONFIG.getBaseUrl(true)).toBe(url.replace('http', 'ws'))
  // getBaseUrl reads isOnline at each call, so the stored choice stops counting at once.
  CONFIG.isOnline = true
  expect(CONFIG.getBaseUrl()).toBe('http://product.example')
})

it.each([
  ['Mi 10 Pro', '', 'model/Mi_10_Pro platform/android version/1.0.0 apptype/app'],
  [
    '红米\t9',
    'huawei',
    'model/%E7%BA%A2%E7%B1%B3_9 platform/android version/1.0.0 apptype/app channel/huawei',
  ],
])('tells the server of the phone %s and the channel "%s"', (model, channel, ua) => {
  const { device, runtime } = freshServices()
  const system = device.system()
  device.system.mockReturnValue({ ...system, model })
  runtime.channel = channel
  // createConfig reads the device when called, so the mocked model must be in place first.
  expect(createConfig().ua).toBe(ua)
})
