import { Image, type ImageSourcePropType, useWindowDimensions, View } from 'react-native';
import { useSafeAreaFrame, useSafeAreaInsets } from 'react-native-safe-area-context';
import { i18n, t } from '../../core/texts/i18n';
import { posterSize } from './posterSize';

const samples: Record<string, ImageSourcePropType | undefined> = {
  'zh-Hant-CN': require('../../resource/img/seller_daily_report_sample_zhHant.png'),
  en: require('../../resource/img/seller_daily_report_sample_en.png'),
  ja: require('../../resource/img/seller_daily_report_sample_ja.png'),
  th: require('../../resource/img/seller_daily_report_sample_th.png'),
  ru: require('../../resource/img/seller_daily_report_sample_ru.png'),
  es: require('../../resource/img/seller_daily_report_sample_es.png'),
  ka: require('../../resource/img/seller_daily_report_sample_ka.png'),
};
const chineseSample = require('../../resource/img/seller_daily_report_sample.png');

/** Shows what a seller's daily report looks like, in the middle of what the screen has free. */
export function DuoSamplePoster() {
  const size = posterSize(useSafeAreaFrame(), useWindowDimensions(), useSafeAreaInsets());
  const { width, height, translateX, translateY } = size;
  return (
    <View style={{ width, transform: [{ translateX }, { translateY }] }}>
      <Image
        source={samples[i18n.locale] ?? chineseSample}
        style={{ width, height }}
        accessibilityLabel={t('sampleReport')}
      />
    </View>
  );
}
