export interface Scanner {
  /** Opens the camera and resolves with the text of the code; rejects when the user leaves. */
  scan(): Promise<string>
}
