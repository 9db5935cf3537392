/** Why something wasn't printed, in words for the user. As a text it is just these words. */
export class PrintFailure extends Error {
  override toString() {
    return this.message
  }
}
