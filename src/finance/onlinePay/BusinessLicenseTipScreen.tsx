import { Image, ScrollView, StyleSheet, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';

const WIDTH = 1080;
const HEIGHT = 1360;

/** Shows where on a licence its number, name and validity stand. */
export function BusinessLicenseTipScreen() {
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('businessLicenseInfo')} />
      <DuoContentSafeAreaView>
        <ScrollView>
          <View style={styles.frame}>
            <Image
              style={styles.picture}
              accessibilityLabel={t('businessLicenseInfo')}
              source={require('../../resource/img/business_license_tip.png')}
            />
          </View>
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
}

const styles = StyleSheet.create({
  frame: {
    width: '100%',
    maxWidth: 640,
    aspectRatio: WIDTH / HEIGHT,
    alignSelf: 'center',
  },
  // On its own the picture would keep its natural size in browsers.
  picture: { width: '100%', height: '100%' },
});
