/** A short film on the device. */
export interface VideoFile {
  uri: string;
  /** The picture that stands for it. */
  cover: string;
  seconds: number;
}
