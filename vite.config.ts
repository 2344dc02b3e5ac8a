import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { compileEarly } from './build/compileEarly.ts'
import { early } from './build/early.ts'
import { iconFont } from './build/icons/plugin.ts'
import { rpx } from './build/rpx.ts'
import { warmUp } from './build/warmUp.ts'
import { wholeImports } from './build/wholeImports.ts'
import { developmentServer } from './server/plugin.ts'
import { LongestFirst } from './tests/support/longestFirst.ts'

/** What lies around each `import()`, and what the first request needs: `early.ts` can't wait for more. */
const first = {
  name: 'first',
  test: /preload-helper|package\.json|\/platform\/(importWhole|credentials|device|release)|\/(ajax\/request|config\/server)/,
}

/** A release seldom changes it, and the browser compiles two files side by side. */
const framework = { name: 'framework', test: /\/node_modules\/(@vue|vue|pinia)\// }

const anyOf = (...paths: string[]) => new RegExp(`/src/(${paths.join('|')})`)

/**
 * What every start needs, and what nearly every page draws, comes in one file: a request costs a phone more than one
 * of these weighs. The first module stays outside: it waits for this file.
 */
const start = {
  name: 'start',
  test: anyOf(
    'common/createServices',
    'start/(?!main|early|outerPages)',
    'components/page/(load\\.ts|vWaiting|vLoad|vOpenapp|bottomBar|floatButton|barMore)',
    'components/(media/(vPicture|qunavt)|time/(countdown|events)|text/(vPrice|vTag|oldPrice))',
    'components/(list/(scrollRow|reveal)|form/(vSearch|vTick|tickMark)|action/outside)',
    'components/(display/(progressBar|figureCells)|tabs/vTab\\.|dialog/(cModal|lateDialog|vModal|topModal))',
    'common/(ajax/options|policyHeader|filters/(time|count|index))\\.ts',
    'areas/account/vAuth',
    'areas/(goods/(cover|goodsModal|goodsList|goodsRecommend)|activity/blockReport|review/reviewStars)',
    'areas/(coupon/coupon\\.ts|content/lessons|share/poster/base)',
  ),
}

/** What the page of a goods needs beside it, in two files that other pages share. */
const sale = {
  name: 'sale',
  test: anyOf('common/market/', 'areas/goods/(getGoodsDetail|marketDetail|sellingShop|saleUnits)'),
}
const share = { name: 'share', test: anyOf('areas/share/(vShare|poster/)') }

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    iconFont(),
    developmentServer(),
    compileEarly(),
    warmUp(),
    wholeImports(),
    early(),
  ],
  base: './',
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // Looking through all files for what they import would take the development server longer than the rest.
  // A package that isn't listed is still found, with a reload, when a page first needs it.
  optimizeDeps: {
    entries: [],
    holdUntilCrawlEnd: false,
    include: [
      'barcode-detector/ponyfill',
      'dompurify',
      'hls.js',
      'leaflet',
      'mpegts.js',
      'pinia',
      'qr',
      'uplot',
      'vant/es/image-preview',
      'vant/es/popup',
      'vant/es/swipe-cell',
      'vue',
    ],
  },
  css: { postcss: { plugins: [rpx()] } },
  build: {
    target: ['chrome92', 'safari15'],
    reportCompressedSize: false,
    rolldownOptions: {
      output: { codeSplitting: { groups: [first, framework, start, sale, share] } },
    },
  },
  test: {
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          environment: 'happy-dom',
          include: [
            'src/**/*.test.ts',
            'server/**/*.test.ts',
            'build/**/*.test.ts',
            'tests/support/*.test.ts',
          ],
          pool: 'vmThreads',
          setupFiles: 'tests/support/patience.ts',
          testTimeout: 30000,
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          environment: 'node',
          include: ['tests/browser/**/*.test.ts'],
          globalSetup: 'tests/browser/setup.ts',
          testTimeout: 120000,
          hookTimeout: 60000,
          maxConcurrency: 2,
          // Where nobody watches, a test gets a second try, which the report names. An error in the app gets none.
          retry: process.env.CI ? 1 : 0,
          // A busy machine can take longer than Vitest's one second.
          expect: { poll: { timeout: 20000 } },
        },
      },
      {
        extends: true,
        test: {
          name: 'hard-use',
          environment: 'node',
          include: ['tests/hardUse/*.test.ts'],
          globalSetup: 'tests/browser/setup.ts',
          testTimeout: 1800000,
          hookTimeout: 60000,
        },
      },
      {
        extends: true,
        test: {
          name: 'bench',
          environment: 'node',
          include: ['bench/**/*.bench.ts'],
          globalSetup: 'tests/browser/setup.ts',
          // A measurement has the machine to itself.
          fileParallelism: false,
          testTimeout: 600000,
        },
      },
    ],
  },
})
