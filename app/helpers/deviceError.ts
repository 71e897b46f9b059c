/** A failure of a hardware wallet, whose text the user reads as it is. */
export class DeviceError extends Error {
  override toString(): string {
    return this.message;
  }
}
