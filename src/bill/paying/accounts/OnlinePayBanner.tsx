import { Image, StyleSheet, TouchableOpacity } from 'react-native';
import { openHelpDoc } from '../../../components/guide/openHelpDoc';
import { AppConfig } from '../../../core/AppConfig';
import { t } from '../../../core/texts/i18n';

const PICTURE = 'onlinePayOpenGuide.png';

/** Tells of online collection; its picture is the maker's, who changes it now and then. */
export function OnlinePayBanner() {
  return (
    <TouchableOpacity
      style={styles.banner}
      accessibilityRole="link"
      accessibilityLabel={t('aboutOnlinePay')}
      onPress={() => openHelpDoc('onlinePay')}
    >
      <Image
        style={styles.picture}
        resizeMode="contain"
        source={{ uri: AppConfig.commonWebImgUrl + PICTURE, cache: 'reload' }}
        defaultSource={require('../../../resource/img/onlinePayWays.png')}
      />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  banner: { aspectRatio: 350 / 70, marginTop: 10, marginHorizontal: 12 },
  picture: { width: '100%', height: '100%' },
});
