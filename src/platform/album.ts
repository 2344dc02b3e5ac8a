export interface Album {
  /** Asks for the right to write to the album. */
  authorize(): Promise<boolean>
  savePicture(url: string): Promise<void>
  /** Takes the path of a downloaded file. */
  saveVideo(path: string): Promise<void>
  /** Opens the app's page in the phone's permission settings. */
  openSettings(): void
}
