import { actionBound, makeAutoObservable } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { t } from '../../../core/texts/i18n';
import type { GoodsDetail } from '../GoodsDetail';
import { GoodsImageUploadSession } from './GoodsImageUploadSession';
import { ImageOrVideoModel } from './ImageOrVideoModel';

export const MOST_PICTURES = 9;

/** What the record of a style says of its pictures and its video. */
type PictureFields = Pick<
  GoodsDetail['spuExtraDto'],
  'docId' | 'vxDocCaptions' | 'videoId' | 'videoUrl' | 'coverUrl'
>;

export interface VideoRecord {
  videoId: string;
  coverPath: string;
  videoPath: string;
}

/** The pictures and the video of a style that is being edited, the video first. */
export class GoodsPictures {
  imageOrVideo: ImageOrVideoModel[] = [];
  /** What there was when the style was loaded. */
  cacheDocData: string[] = [];

  private readonly goodsImageUploadSession = new GoodsImageUploadSession();
  /** What was taken over last, and isn't the user's own. */
  private given: ImageOrVideoModel[] = [];

  constructor() {
    makeAutoObservable<GoodsPictures, 'goodsImageUploadSession' | 'given'>(
      this,
      // Pages load them as they are drawn first, when other methods may change nothing.
      { goodsImageUploadSession: false, given: false, load: actionBound },
      { autoBind: true },
    );
  }

  get video() {
    return this.imageOrVideo.find(({ isVideo }) => isVideo);
  }

  get photos() {
    return this.imageOrVideo.filter(({ isVideo }) => !isVideo);
  }

  get freePlaces() {
    return MOST_PICTURES - this.photos.length;
  }

  /** Whether a save has all that it sends. */
  get isReady() {
    return this.photos.every(({ isStored }) => isStored);
  }

  get failedPictures() {
    return this.photos.filter(({ uploadError }) => uploadError);
  }

  /** The order alone is no change. */
  get docHasChanged() {
    const { imageOrVideo, cacheDocData } = this;
    return (
      imageOrVideo.length !== cacheDocData.length ||
      imageOrVideo.some(({ savedAs }) => !cacheDocData.includes(savedAs))
    );
  }

  /** How the record names what is stored. */
  get form(): PictureFields {
    const { video } = this;
    return {
      docId: this.photos.flatMap(({ docId }) => docId || []).join(),
      videoId: video?.videoId ?? '',
      videoUrl: video?.videoPath ?? '',
      coverUrl: video?.coverPath ?? '',
    };
  }

  load(fields: PictureFields) {
    this.goodsImageUploadSession.cancelAll();
    this.imageOrVideo = [];
    this.takeOver(fields);
    this.given = [];
    this.markSaved();
  }

  markSaved() {
    this.cacheDocData = this.imageOrVideo.map(({ savedAs }) => savedAs);
  }

  /** Adds pictures to those that the user has chosen, in place of what was taken over before. */
  takeOver({ docId, vxDocCaptions, videoId, videoUrl, coverUrl }: PictureFields) {
    const own = this.imageOrVideo.filter((piece) => !this.given.includes(piece));
    this.imageOrVideo = own;
    const variants = [vxDocCaptions?.docId ?? []].flat();
    const ids = String(docId ?? '')
      .split(',')
      .filter(Boolean);
    const photos = ids.map(
      (id, index) => new ImageOrVideoModel({ docId: id, vxDocId: variants[index] }),
    );
    this.imageOrVideo.push(...photos.slice(0, this.freePlaces));
    this.addVideo({ videoId, coverPath: coverUrl, videoPath: videoUrl });
    this.given = this.imageOrVideo.filter((piece) => !own.includes(piece));
  }

  /** Takes over a choice of pictures: those left out go, new files are added and uploaded. */
  selectedImagesChanged(list: (ImageOrVideoModel | string)[] = []) {
    for (const piece of this.imageOrVideo)
      if (!list.includes(piece)) this.removeImageOrVideo(piece);
    const picked = list
      .filter((entry): entry is string => typeof entry === 'string' && entry !== '')
      .slice(0, this.freePlaces)
      .map((originalUrl) => new ImageOrVideoModel({ originalUrl }));
    this.imageOrVideo.push(...picked);
    this.goodsImageUploadSession.enqueue(picked);
  }

  /** After a drag. */
  setOrder(sorted: ImageOrVideoModel[]) {
    this.imageOrVideo = sorted;
  }

  removeImageOrVideo(piece: ImageOrVideoModel) {
    this.goodsImageUploadSession.cancel(piece);
    this.imageOrVideo = this.imageOrVideo.filter((other) => other !== piece);
  }

  uploadAgain(pictures = this.failedPictures) {
    for (const picture of pictures) picture.uploadError = undefined;
    this.goodsImageUploadSession.enqueue(pictures);
  }

  /** Goods have one video at most. */
  addVideo(video?: Partial<VideoRecord>) {
    const { videoId, coverPath, videoPath } = video ?? {};
    if (this.video || !videoId || !coverPath || !videoPath) return;
    this.imageOrVideo.unshift(
      new ImageOrVideoModel({ isVideo: true, videoId, coverPath, videoPath }),
    );
  }

  /** Whether all pictures are stored; if not, the user learns what is to be done. */
  ensureGoodsImageUploadReady(): boolean {
    const count = this.failedPictures.length;
    if (count) {
      AppAlert.alert(t('hint'), t('picturesNotUploaded', { count }), [
        { text: t('cancel') },
        { text: t('uploadAgain'), onPress: () => this.uploadAgain() },
      ]);
    } else if (!this.isReady) Toast.show(t('picturesUploading'));
    return this.isReady;
  }

  /** The page is left: nobody needs what isn't stored yet. */
  disposeGoodsImageUploads() {
    this.goodsImageUploadSession.cancelAll();
  }
}
