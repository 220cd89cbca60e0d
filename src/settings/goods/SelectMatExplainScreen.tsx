import { Image, StyleSheet, View } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';

const picture = require('../../resource/img/settings/select_mat_mode_introduction.png');

/** Shows the same goods on a bill in both ways. */
export function SelectMatExplainScreen() {
  const backgroundColor = useTheme().colors.qk_primaryBackgroundColor;
  return (
    <View style={[styles.page, { backgroundColor }]}>
      <NavigationHeaderWithRoute navigationTitleItem={t('selDressModeInfo')} />
      <DuoContentSafeAreaView style={styles.page}>
        <Image
          source={picture}
          style={styles.picture}
          resizeMode="contain"
          accessibilityLabel={t('selDressModeInfo')}
        />
      </DuoContentSafeAreaView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  picture: { width: '100%', height: '100%' },
});
