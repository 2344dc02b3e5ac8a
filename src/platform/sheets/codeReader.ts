import { BarcodeDetector, type BarcodeFormat, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

/** Each kind more takes a cheap phone longer at every look. */
const KINDS: BarcodeFormat[] = [
  'qr_code',
  'data_matrix',
  'code_128',
  'code_39',
  'code_93',
  'codabar',
  'ean_upc',
  'itf',
]

/** Reads QR and bar codes in any browser. Left alone, the library would fetch its WebAssembly from a stranger. */
export async function openCodeReader() {
  await prepareZXingModule({ overrides: { locateFile: () => wasm }, fireImmediately: true })
  return new BarcodeDetector({ formats: KINDS })
}
