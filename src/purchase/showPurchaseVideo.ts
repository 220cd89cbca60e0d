import { AppStorage } from '../core/AppStorage';
import { t } from '../core/texts/i18n';
import { operation } from '../net/operation';

const findVideo = operation('vx-config-checkPurchaseShowVideo');

const ONCE = 1;
const ALWAYS = 2;

/** Who comes to purchases for the first time may be shown a film, if the server has one. */
export async function showPurchaseVideo(isStillThere: () => boolean) {
  const { data } = await findVideo();
  const { showVideoConfig, needShow, videoUrl: url } = (data ?? {}) as Record<string, unknown>;
  const config = Number(showVideoConfig);
  if (!needShow || typeof url !== 'string' || !url || ![ONCE, ALWAYS].includes(config)) return;
  const { PreviewVideo, VIDEO_SEEN } = await import('../components/guide/PreviewVideo');
  const isSeen = await AppStorage.load(VIDEO_SEEN).catch(() => false);
  if ((config === ALWAYS || !isSeen) && isStillThere())
    PreviewVideo.show({
      title: t('purchaseFilm'),
      url,
      saveToStorage: true,
      event: 'PURCHASE_VIDEO_PLAY',
    });
}
