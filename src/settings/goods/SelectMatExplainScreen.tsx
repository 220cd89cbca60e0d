import { Image, StyleSheet } from 'react-native';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';

const picture = require('../../resource/img/settings/select_mat_mode_introduction.png');

/** Shows the same goods on a bill in both ways. */
export function SelectMatExplainScreen() {
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('selDressModeInfo')} />
      <DuoContentSafeAreaView>
        <Image
          source={picture}
          style={styles.picture}
          resizeMode="contain"
          accessibilityLabel={t('selDressModeInfo')}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

const styles = StyleSheet.create({
  picture: { width: '100%', height: '100%' },
});
