import { getUrlFromAllByHeight, type PictureVariants } from './getUrlFromAllByHeight';

export interface PicturedGoods {
  /** Numbers of pictures, the cover first. */
  docId?: string;
  fileId?: string;
  /** Their addresses, where the server writes these out. */
  vxDocCaptions?: { docId?: PictureVariants };
}

/** What an image view shows of goods, `size` points high and wide. */
export function goodsPicture(
  { docId, fileId = docId, vxDocCaptions }: PicturedGoods,
  size: number,
) {
  if (!fileId && vxDocCaptions?.docId) {
    const { docId: variants } = vxDocCaptions;
    return {
      source: getUrlFromAllByHeight.getCoverFormDocVxCaption(variants, 'h360'),
      urls: getUrlFromAllByHeight.getOrgFormDocVxCaption(variants),
    };
  }
  const [cover] = String(fileId ?? '').split(',');
  return {
    source: getUrlFromAllByHeight.docURLWithWH(cover, 2 * size, 2 * size),
    urls: getUrlFromAllByHeight.originDocURLs(fileId),
  };
}
