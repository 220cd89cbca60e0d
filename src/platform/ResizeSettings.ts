/**
 * Upper bounds for width and height, with a quality in percent.
 */
export interface ResizeSettings {
  maxWidth: number;
  maxHeight: number;
  /** 0 to 100. */
  quality: number;
}
