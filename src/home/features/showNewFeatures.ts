import { ScreenScale } from '../../components/theme/ScreenScale';
import { AppStorage } from '../../core/AppStorage';
import { isChineseLocale } from '../../core/i18n';
import { NEWS_SEEN, newFeatures } from '../../core/newFeatures';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Opens the news once after an update. Who can't read them, or holds the phone sideways, gets them later. */
export async function showNewFeatures(navigation: ScreenProps['navigation']) {
  if (ScreenScale.isLandscape() || !isChineseLocale()) return;
  const seen = await AppStorage.load({ key: NEWS_SEEN.key }).catch(() => '');
  if (seen === newFeatures.version || !navigation.isFocused()) return;
  navigation.navigate('NewFeatureScreen');
  await AppStorage.save({ ...NEWS_SEEN, data: newFeatures.version });
}
