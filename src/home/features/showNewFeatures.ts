import { ScreenScale } from '../../components/theme/ScreenScale';
import { AppStorage } from '../../core/AppStorage';
import { NEWS_SEEN, newFeatures } from '../../core/parameters/newFeatures';
import { isChineseLocale } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Opens the news once after an update. Who can't read them, or holds the phone sideways, gets them later. */
export async function showNewFeatures(navigation: ScreenProps['navigation']) {
  if (ScreenScale.isLandscape() || !isChineseLocale()) return;
  const seen = await AppStorage.load({ key: NEWS_SEEN.key }).catch(() => '');
  if (seen === newFeatures.version || !navigation.isFocused()) return;
  navigation.navigate('NewFeatureScreen');
  await AppStorage.save({ ...NEWS_SEEN, data: newFeatures.version });
}
