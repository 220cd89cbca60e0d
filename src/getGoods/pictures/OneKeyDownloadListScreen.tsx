import { StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { PlatformSession } from '../PlatformSvc';
import { OneKeyDownload } from './OneKeyDownload';

/** The pictures of all suppliers' goods. */
export function OneKeyDownloadListScreen({
  navigation,
  route,
}: ScreenProps<PlatformSession | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { slbUrl = '', sessionId = '' } = route.params ?? {};
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('oneKeyDownloadImage')}
        statusBarStyle="dark-content"
        themeStyle="default"
      />
      <DuoContentSafeAreaView style={styles.page}>
        <OneKeyDownload navigation={navigation} slbUrl={slbUrl} sessionId={sessionId} />
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
