/** An off-screen drawing surface. */
export interface Surface {
  readonly context: CanvasRenderingContext2D
  /** Loads a picture so that it can be drawn and exported. */
  loadPicture(url: string): Promise<CanvasImageSource & { width: number; height: number }>
  /** Resolves with the local path of the picture file. */
  export(type?: 'image/png' | 'image/jpeg', quality?: number): Promise<string>
}

export type CreateSurface = (width: number, height: number) => Surface
