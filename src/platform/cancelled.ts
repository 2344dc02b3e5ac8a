/** Thrown when the user leaves a chooser without an answer. */
export class Cancelled extends Error {}
