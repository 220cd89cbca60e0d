import type { Photo } from '../../../platform/Photo';
import type { ChosenPhoto } from '../BatchImageUpload';
import type { ScanStorageStoreV2 } from '../ScanStorageStoreV2';

/** A style that can get pictures, with those that it has. */
export interface BatchTarget {
  spuOrigId: string;
  name: string;
  code: string;
  /** Without those that are taken off here. */
  docIds: string[];
  originalDocIds: string[];
  onWay: readonly ChosenPhoto[];
}

/** A photo that is to go to a style. */
export interface BatchChoice {
  asset: Photo;
  spuOrigId: string;
}

/** A picture that was taken off a style; another one may have the same. */
export const pictureKey = (spuOrigId: string, docId: string) => `${spuOrigId} ${docId}`;

/** Goods of the shop to which a style was bound keep their pictures. */
export const createEligibleTargets = (
  { leftStyles, batchImageUpload }: ScanStorageStoreV2,
  removed: readonly string[] = [],
): BatchTarget[] =>
  leftStyles
    .filter(({ local }) => !local)
    .map(({ id, name, code, docIds }) => ({
      spuOrigId: id,
      name,
      code,
      originalDocIds: [...docIds],
      docIds: docIds.filter((docId) => !removed.includes(pictureKey(id, docId))),
      onWay: batchImageUpload.onWayTo(id),
    }));

export const createBatchPhotoPageIndex = () => ({
  ids: new Set<string>(),
  uris: new Set<string>(),
});

/** The photos with those of a further page; an album that changes meanwhile shows some twice. */
export function appendUniqueBatchPhotos(
  listed: Photo[],
  incoming: readonly Photo[],
  { ids, uris }: ReturnType<typeof createBatchPhotoPageIndex>,
) {
  const added = incoming.filter(({ id, uri }) => {
    const isNew = !ids.has(id) && !uris.has(uri);
    if (isNew) {
      ids.add(id);
      uris.add(uri);
    }
    return isNew;
  });
  return added.length ? [...listed, ...added] : listed;
}

interface Selected {
  choice: BatchChoice;
  /** Its place among the photos of its style, from 1. */
  order: number;
}

/** Finds what was chosen without going through it for each photo of the album. */
export function buildBatchPhotoSelectionIndex(
  targets: readonly BatchTarget[],
  choices: readonly BatchChoice[],
) {
  const byUri = new Map<string, Selected>();
  const countsByTarget = new Map(
    targets.map(({ spuOrigId, docIds, onWay }) => [spuOrigId, docIds.length + onWay.length]),
  );
  const orders = new Map<string, number>();
  for (const choice of choices) {
    const { spuOrigId, asset } = choice;
    const order = (orders.get(spuOrigId) ?? 0) + 1;
    orders.set(spuOrigId, order);
    countsByTarget.set(spuOrigId, (countsByTarget.get(spuOrigId) ?? 0) + 1);
    if (!byUri.has(asset.uri)) byUri.set(asset.uri, { choice, order });
  }
  return { byUri, countsByTarget };
}
