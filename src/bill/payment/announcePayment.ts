import { Toast } from '../../components/popup/Toast';
import { AppConfig } from '../../core/AppConfig';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { i18n } from '../../core/texts/i18n';
import { AppLogger } from '../../core/usage/AppLogger';
import { device } from '../../platform/device';
import { speech } from '../../platform/speech';
import { SpeechFallback } from './SpeechFallback';

/** What devices call the voice for each language of the application. */
const VOICES: Record<string, string> = {
  'zh-Hans-CN': 'zh-CN',
  'zh-Hant-CN': 'zh-TW',
  'zh-Hant-TW': 'zh-TW',
  en: 'en-US',
  es: 'es-ES',
  ja: 'ja-JP',
  ka: 'ka-GE',
  ru: 'ru-RU',
  th: 'th-TH',
};

/** Says that the money has come, where the device is set to do so. */
export async function announcePayment(text: string) {
  const setting = await LocalSettings.getLocalSettingByKey(LocalEventKeys.ONLINE_PLAY_MUSIC);
  if (String(setting) !== '1') return;
  try {
    const engines = await speech.engines();
    AppLogger.logDefault(`调用本地语音播报:engines${engines.length}`);
    if (device.os === 'ios' || engines.length) {
      speech.speak(text, VOICES[i18n.locale]);
      AppLogger.logDefault('调用本地语音播报:TTS引擎');
      return;
    }
    AppLogger.logDefault('调用本地语音播报:没有TTS引擎');
    if (!AppConfig.IS_PRODUCT_ENV) Toast.show('请安装讯飞语记');
  } catch (error) {
    AppLogger.logDefault(`调用本地语音播报:TTS失败${(error as Error).message}`);
  }
  SpeechFallback.startSpeech(text);
}
