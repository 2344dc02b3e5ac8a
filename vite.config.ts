import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { compileEarly } from './build/compileEarly.ts'
import { doors } from './build/doors.ts'
import { iconFont } from './build/icons/plugin.ts'
import { rpx } from './build/rpx.ts'
import { warmUp } from './build/warmUp.ts'
import { wholeImports } from './build/wholeImports.ts'
import { developmentServer } from './server/plugin.ts'
import { LongestFirst } from './tests/support/longestFirst.ts'

/** What lies around each `import()`: `doors.ts` can't wait for more. */
const imports = { name: 'imports', test: /preload-helper|\/platform\/importWhole/ }

/** What every start needs comes in one file. The first module stays outside: it waits for this file. */
const start = { name: 'start', test: /\/src\/(common\/createServices|start\/(?!main|doors|outerPages))/ }

/** Nearly every page asks for a login, and asks it in a dialog. */
const dialogs = { name: 'dialogs', test: /\/(account\/vAuth|dialog\/(vModal|topModal))\.vue/ }

const anyOf = (...paths: string[]) => new RegExp(`/src/(${paths.join('|')})`)

/** Small parts that very many pages draw. A request costs a phone more than one of them weighs. */
const basics = {
  name: 'basics',
  test: anyOf(
    'components/page/(load\\.ts|vWaiting|vLoad|vOpenapp|bottomBar|floatButton)',
    'components/(media/vPicture|time/countdown|text/(vPrice|vTag)|list/(scrollRow|reveal))',
    'components/(form/(vSearch|vTick|tickMark)|display/progressBar)',
    'common/(ajax/options|policyHeader|filters/(time|count))\\.ts',
    'areas/(goods/cover|activity/blockReport)\\.ts',
  ),
}

/** More of them, which the first screen does without. */
const kit = {
  name: 'kit',
  test: anyOf(
    'components/(tabs/vTab\\.|display/figureCells|dialog/(cModal|lateDialog)|media/qunavt)',
    'components/(page/barMore|text/oldPrice|time/events|action/outside)',
    'common/filters/index',
    'areas/(goods/goodsModal|review/reviewStars|coupon/coupon\\.ts|content/lessons|share/poster/base)',
  ),
}

/** What the page of a goods needs beside them, in three files that other pages share. */
const goods = { name: 'goods', test: anyOf('areas/goods/(goodsList|goodsRecommend)') }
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
    doors(),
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
      output: { codeSplitting: { groups: [imports, start, dialogs, basics, kit, goods, sale, share] } },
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
