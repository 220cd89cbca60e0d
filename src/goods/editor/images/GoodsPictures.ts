import { makeAutoObservable, observableRef } from 'mobx';
import type { PictureVariants } from '../../../components/picture/getUrlFromAllByHeight';
import type { GoodsDetail } from '../GoodsDetail';

/** A picture or the video of a style. */
export interface ImageOrVedioModel {
  key: string;
  isVideo: boolean;
  /** The file of a picture that was chosen on this device. */
  originalUrl?: string;
  /** What the server calls the picture; absent until it is there. */
  docId?: string;
  /** The addresses of a picture that was there before. */
  variants?: PictureVariants;
  videoId?: string;
  videoPath?: string;
  coverPath?: string;
}

/** The pictures of the style in the editor, the video first. */
export class GoodsPictures {
  imageOrVideo: ImageOrVedioModel[] = [];

  constructor() {
    makeAutoObservable(this, { imageOrVideo: observableRef }, { autoBind: true });
  }

  /** Shows what the loaded style has. */
  load({ docId, vxDocCaptions, videoId, videoUrl, coverUrl }: GoodsDetail['spuExtraDto']) {
    const variants = [vxDocCaptions?.docId ?? []].flat();
    const ids = String(docId ?? '')
      .split(',')
      .filter(Boolean);
    const video = {
      ...{ key: 'video', isVideo: true },
      ...{ videoId, videoPath: videoUrl, coverPath: coverUrl },
    };
    this.imageOrVideo = [
      ...(videoId ? [video] : []),
      ...ids.map((id, index) => ({
        key: id,
        isVideo: false,
        docId: id,
        variants: variants[index],
      })),
    ];
  }

  /** What a save sends, and by which the editor knows whether something was changed. */
  get form() {
    const video = this.imageOrVideo.find(({ isVideo }) => isVideo);
    return {
      docId: this.imageOrVideo
        .flatMap(({ docId, isVideo }) => (isVideo ? [] : (docId ?? [])))
        .join(),
      videoId: video?.videoId ?? '',
      videoUrl: video?.videoPath ?? '',
      coverUrl: video?.coverPath ?? '',
    };
  }

  /** Says what keeps the style from being saved: nothing once every picture has arrived. */
  ensureGoodsImageUploadReady(): boolean {
    return this.imageOrVideo.every(({ isVideo, docId }) => isVideo || docId);
  }

  /** The page is gone: nobody waits for the uploads any more. */
  disposeGoodsImageUploads() {
    this.imageOrVideo = [];
  }
}
