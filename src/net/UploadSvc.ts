import { AppConfig } from '../core/AppConfig';
import { sdnSvc } from './sdnSvc';
import { uploadImage } from './uploadImage';

const uploadUrl = () =>
  `${sdnSvc.getCurrentUseLineByCode('imgUpload') ?? `${AppConfig.serverUrl}/`}doc/v2/upload.do`;

async function upload(uri: string, compress: boolean): Promise<string> {
  const { data } = await uploadImage(uploadUrl(), uri, {}, compress);
  return data?.val ?? '';
}

/** Puts pictures on the document server and gives their document ids. */
export const UploadSvc = {
  uploadFileV2: (uri: string) => upload(uri, true),
  uploadFileV3: (uri: string, fullQuality = false) => upload(uri, !fullQuality),
};
