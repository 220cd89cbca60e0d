/** How far a payment merchant has come. */
export enum FlagCode {
  Invalid = -1,
  Auditing = 1,
  Failed = 2,
  Passed = 3,
  NotGranted = 11,
  NotSigned = 21,
}
