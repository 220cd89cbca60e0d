import { decode } from 'jpeg-js';

export type Color = [red: number, green: number, blue: number];

/** How much of the photo's width and height counts: what the camera was held at. */
const MIDDLE = 0.25;
const MOST_MEGAPIXELS = 12;

const average = (values: number[]) =>
  values.reduce((sum, value) => sum + value, 0) / (values.length || 1);

/** The colour in the middle of a photo. */
export function colorOf(content: Uint8Array): Color {
  const { width, height, data } = decode(content, {
    useTArray: true,
    maxResolutionInMP: MOST_MEGAPIXELS,
  });
  const channels: number[][] = [[], [], []];
  const from = (size: number) => Math.floor((size * (1 - MIDDLE)) / 2);
  for (let y = from(height); y < height - from(height); y += 1) {
    for (let x = from(width); x < width - from(width); x += 1) {
      const place = (y * width + x) * 4;
      for (const [at, channel] of channels.entries()) channel.push(data[place + at]);
    }
  }
  return channels.map(average) as Color;
}
