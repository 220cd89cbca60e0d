/*
 * Has the user record or choose a video, uploads it with its cover and adds both addresses to the
 * pictures. If there is a video already, or no upload sign can be had, a toast ends it before the
 * sheet opens. Errors in choosing or uploading are shown by `add`.
 */
import { getUrlFromAllByHeight } from '../../../components/picture/getUrlFromAllByHeight';
import { ActionSheet } from '../../../components/popup/ActionSheet';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { syncVideoSign } from '../../../core/parameters/systemLoaders';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { UploadSvc } from '../../../net/UploadSvc';
import { shortVideo } from '../../../platform/shortVideo';
import type { VideoFile } from '../../../platform/VideoFile';
import type { GoodsPictures } from './GoodsPictures';

const LONGEST_SECONDS = 60;
/**
 * Five minutes, or 300,000 ms, for each of the two files, which are sent side by side.
 */
const UPLOAD_MS = 5 * 60_000;

async function store({ uri, cover }: VideoFile) {
  const options = { timeout: UPLOAD_MS };
  const [videoId, coverId] = await Promise.all(
    [uri, cover].map((file) => UploadSvc.uploadFile(file, true, options)),
  );
  const { originDocURL } = getUrlFromAllByHeight;
  // Promise.all keeps the order of the files, so the first id is that of the video whichever ends
  // first.
  return { videoId, coverPath: originDocURL(coverId), videoPath: originDocURL(videoId) };
}

async function add(pictures: GoodsPictures, choose: typeof shortVideo.select) {
  try {
    const video = await choose(LONGEST_SECONDS);
    if (!video) return;
    // Fractions are dropped: 60.9 seconds still pass, 61 don't.
    if (Math.floor(video.seconds) > LONGEST_SECONDS) {
      throw new Error(t('videoTooLong', { seconds: LONGEST_SECONDS }));
    }
    // Added only once both files are stored, so the piece never needs an upload state.
    pictures.addVideo(await withLoading(() => store(video)));
  } catch (error) {
    showError(error);
  }
}

/** Lets the user record a video of the goods or choose one. */
export async function onAddVideo(pictures: GoodsPictures) {
  if (pictures.video) {
    Toast.show(t('hasAddVideo'));
    return;
  }
  if (!stores.commonStore.videoUploadSign) await syncVideoSign();
  // Looked at again, as the loading may have brought no sign.
  if (!stores.commonStore.videoUploadSign) {
    Toast.show(t('videoSignError'));
    return;
  }
  const options = [t('recodeVideo'), t('selectVideo')];
  ActionSheet.showActionSheetWithOptions({ title: t('selectWay'), options }, (index) => {
    if (index === 1) add(pictures, shortVideo.select);
    else if (shortVideo.canRecord) add(pictures, shortVideo.record);
    else Toast.show(t('recordingUnavailable'));
  });
}
