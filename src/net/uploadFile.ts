import { localFile } from '../platform/localFile';
import { NetClient, type RequestOptions } from './NetClient';

export async function uploadFile(url: string, uri: string, options: RequestOptions = {}) {
  const file = await localFile.formPart(uri);
  return NetClient.post<{ val?: string } | undefined>(
    url,
    { file },
    { httpHeader: { 'Content-Type': 'multipart/form-data' }, ...options },
  );
}
