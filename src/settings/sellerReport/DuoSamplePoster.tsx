import { Image, useWindowDimensions, View } from 'react-native';
import { useSafeAreaFrame, useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/texts/i18n';
import { posterSize } from './posterSize';

const sample = require('../../resource/img/seller_daily_report_sample.png');

/** Shows what a seller's daily report looks like, in the middle of what the screen has free. */
export function DuoSamplePoster() {
  const size = posterSize(useSafeAreaFrame(), useWindowDimensions(), useSafeAreaInsets());
  const { width, height, translateX, translateY } = size;
  return (
    <View style={{ width, transform: [{ translateX }, { translateY }] }}>
      <Image source={sample} style={{ width, height }} accessibilityLabel={t('sampleReport')} />
    </View>
  );
}
