import { platform } from './current'
import { keepFile, readFile } from './files'

/** An off-screen drawing surface. */
export interface Surface {
  readonly context: CanvasRenderingContext2D
  /** Loads a picture so that it can be drawn and exported. */
  loadPicture(url: string): Promise<CanvasImageSource & { width: number; height: number }>
  /** Resolves with the local path of the picture file. */
  export(type?: 'image/png' | 'image/jpeg', quality?: number): Promise<string>
}

/** The picture in a file, the right way up. */
export async function readPicture(file: Blob): Promise<HTMLImageElement> {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  await picture.decode().finally(() => URL.revokeObjectURL(picture.src))
  return picture
}

export type CreateSurface = (width: number, height: number) => Surface

export const createSurface: CreateSurface = (width, height) => {
  const page = platform.pages.current()
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const context = canvas.getContext('2d')
  if (!context) throw new Error('The browser gives no drawing surface')
  return {
    context,
    /** The picture is read as a file first: one drawn from another host would lock the surface. */
    loadPicture: async (url) => readPicture(await readFile(url)),
    export: (type = 'image/png', quality) =>
      new Promise((resolve, reject) => {
        const keep = (content: Blob | null) =>
          content
            ? resolve(keepFile(content, `picture.${type.slice('image/'.length)}`, { page }))
            : reject(new Error('图片生成失败'))
        canvas.toBlob(keep, type, quality)
      }),
  }
}
