import { imageResizer } from '../platform/imageResizer';
import type { ResizeSettings } from '../platform/ResizeSettings';
import type { RequestOptions } from './NetClient';
import { uploadFile } from './uploadFile';

const MAX_BYTES = 2 * 1024 * 1024;
const MAX_PASSES = 3;

async function shrink(uri: string, settings: Partial<ResizeSettings>) {
  const { maxWidth = 1080, maxHeight = 1920, quality = 0.8 } = settings;
  let picture = { uri, size: Number.POSITIVE_INFINITY };
  for (let pass = 0; pass < MAX_PASSES && picture.size > MAX_BYTES; pass += 1) {
    const limits = { maxWidth, maxHeight, quality: quality * 100 };
    picture = await imageResizer.resize(picture.uri, limits);
  }
  return picture.uri;
}

/** `resize` counts its quality from 0 to 1. */
export async function uploadImage(
  url: string,
  uri: string,
  options: RequestOptions = {},
  compress = false,
  resize: Partial<ResizeSettings> = {},
) {
  const picture = compress ? await shrink(uri, resize) : uri;
  return uploadFile(url, picture, {
    repeatTimes: 1,
    httpHeader: { 'Content-Type': 'multipart/form-data' },
    ...options,
  });
}
