/*
 * Both entry points share one upload call and differ in compression and in the options they
 * accept.
 */
import { AppConfig } from '../core/AppConfig';
import type { RequestOptions } from './NetClient';
import { sdnSvc } from './sdnSvc';
import { uploadImage } from './uploadImage';

/**
 * The path is appended directly, so a line must end in a slash, as the fallback does.
 */
const uploadUrl = () =>
  `${sdnSvc.getCurrentUseLineByCode('imgUpload') ?? `${AppConfig.serverUrl}/`}doc/v2/upload.do`;

async function upload(uri: string, compress: boolean, options?: RequestOptions): Promise<string> {
  const { data } = await uploadImage(uploadUrl(), uri, options, compress);
  // An answer without a value gives an empty string, not an error.
  return data?.val ?? '';
}

/** Puts pictures on the document server and gives their document ids. */
export const UploadSvc = {
  uploadPicture: (uri: string) => upload(uri, true),
  uploadFile: (uri: string, fullQuality = false, options?: RequestOptions) =>
    upload(uri, !fullQuality, options),
};
