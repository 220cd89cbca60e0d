import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { crashReport } from '../../platform/crashReport';

/** The addresses of one picture in several heights; further ones serve when the first fails. */
export interface PictureRecord {
  org?: string[];
  h120?: string[];
  h360?: string[];
  h640?: string[];
}

export type PictureHeight = 'h120' | 'h360' | 'h640';
export type PictureVariants = PictureRecord[] | PictureRecord | null | undefined;

function address(docId: string | number | null | undefined, size: string): string {
  const id = String(docId ?? '').trim();
  const server = stores.commonStore.docURL;
  // Screens read the id back from between "stream/" and "!".
  return id && server ? `${server}doc/stream/${encodeURIComponent(id)}!${size}` : '';
}

function idsOf(docIds: string | number | null | undefined): string[] {
  return String(docIds ?? '')
    .split(',')
    .map((id) => id.trim())
    .filter(Boolean);
}

function recordsOf(variants: PictureVariants): PictureRecord[] {
  if (!variants) return [];
  return Array.isArray(variants) ? variants : [variants];
}

function loadRealImageUrl(docIds: string) {
  return NetClient.get<Record<string, PictureVariants> | undefined>('doc/batchMultiUrls.do', {
    ids: docIds,
  });
}

/** Turns the ids under which pictures are stored into addresses that image views load. */
export const getUrlFromAllByHeight = {
  docURL: (docId?: string | number | null) => address(docId, 'h120'),
  docURLWithWH: (docId: string | number | null | undefined, width: number, height: number) =>
    address(docId, `${width}x${height}`),
  originDocURL: (docId?: string | number | null) => address(docId, 'org'),
  originDocURLs: (docIds?: string | number | null) => idsOf(docIds).map((id) => address(id, 'org')),

  /** The addresses of the cover: the first picture. */
  getCoverFormDocVxCaption(variants: PictureVariants, height: PictureHeight = 'h120'): string[] {
    const cover = recordsOf(variants)[0];
    return cover?.[height] ?? cover?.org ?? [];
  },
  getOrgFormDocVxCaption: (variants: PictureVariants): string[] =>
    recordsOf(variants).flatMap((record) => record.org?.slice(0, 1) ?? []),
  /** Every address of each full-size picture, for the image browser. */
  getOrgPhotosFormDocVxCaption: (variants: PictureVariants): string[][] =>
    recordsOf(variants).flatMap((record) => (record.org?.length ? [record.org] : [])),

  loadRealImageUrl,
  async loadRealImageUrlV2(docIds: string): Promise<PictureRecord[] | undefined> {
    const { data } = await loadRealImageUrl(docIds);
    const records = idsOf(docIds).flatMap((id) => recordsOf(data?.[id]));
    return records.length ? records : undefined;
  },

  /** Hears of pictures that can't be loaded: a later crash report tells of them. */
  imageError(message: string) {
    crashReport.addBreadcrumb({ category: 'picture', message, level: 'warning' });
  },
};
