import { documents } from './documents';

/** Applications that things are shared with want pictures as files of the device. */
export const downloadShareImage = async (address: string) =>
  address ? documents.download(address, 'share.jpg') : '';
