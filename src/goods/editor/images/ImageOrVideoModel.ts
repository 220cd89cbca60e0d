import { makeAutoObservable } from 'mobx';
import {
  getUrlFromAllByHeight,
  type PictureRecord,
} from '../../../components/picture/getUrlFromAllByHeight';

let pieces = 0;

type Fields = Partial<
  Pick<
    ImageOrVideoModel,
    'isVideo' | 'originalUrl' | 'docId' | 'vxDocId' | 'videoId' | 'videoPath' | 'coverPath'
  >
>;

/** A picture of goods, or their video. */
export class ImageOrVideoModel {
  isVideo = false;
  /** The file on the device, if the user picked it. */
  originalUrl = '';
  /** What the picture is stored under; a picked one has none until it is uploaded. */
  docId = '';
  /** The addresses of a loaded picture. */
  vxDocId?: PictureRecord = undefined;
  videoId = '';
  videoPath = '';
  coverPath = '';
  /** Why the picture isn't stored. */
  uploadError?: Error = undefined;

  /** Tells the piece apart in the grid, whatever it shows. */
  readonly key: string;

  constructor(fields: Fields) {
    pieces += 1;
    this.key = String(pieces);
    Object.assign(this, fields);
    makeAutoObservable(this, { vxDocId: false, key: false });
  }

  /** What tells the piece apart from others once it is saved. */
  get savedAs() {
    return this.isVideo ? this.coverPath : this.docId;
  }

  get isStored() {
    return this.isVideo || Boolean(this.docId);
  }

  get smallImageUrls() {
    const { originalUrl, coverPath, docId, vxDocId } = this;
    if (this.isVideo) return [coverPath];
    if (originalUrl) return [originalUrl];
    return vxDocId?.h360 ?? vxDocId?.org ?? [getUrlFromAllByHeight.docURLWithWH(docId, 360, 360)];
  }

  get bigImageUrl() {
    if (this.isVideo) return this.coverPath;
    return (
      this.originalUrl || (this.vxDocId?.org?.[0] ?? getUrlFromAllByHeight.originDocURL(this.docId))
    );
  }
}
