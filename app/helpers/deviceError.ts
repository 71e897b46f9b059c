/** An error of a hardware wallet, whose text is shown to the user unchanged. */
export class DeviceError extends Error {
  override toString(): string {
    return this.message;
  }
}
