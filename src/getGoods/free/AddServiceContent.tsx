import { useContext, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { saveView } from '../../components/picture/viewPicture';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { useTheme } from '../../components/theme/ThemeKit';
import { AppConfig } from '../../core/AppConfig';
import { onceOnDevice } from '../../core/saving/onceOnDevice';
import { t } from '../../core/texts/i18n';
import { ServiceNotice } from './ServiceNotice';

/** The code under which somebody of the service can be added as a contact. */
function ServiceCode() {
  const { colors } = useTheme();
  const popup = useContext(PopupContext);
  const code = useRef<View>(null);

  async function save() {
    if (await saveView(code, t('codeSavedInLibrary'))) popup.close();
  }

  return (
    <ServiceNotice
      title={t('onlineService')}
      message={t('scanQrCodeToAddFriends')}
      confirmText={t('saveToAlbum')}
      onClose={save}
    >
      <Touchable
        style={styles.close}
        hitSlop={12}
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={() => popup.close()}
      >
        <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
      <View ref={code} collapsable={false} style={styles.code}>
        <KZQRCodeImage size={200} value={AppConfig.customerServiceCode} />
      </View>
    </ServiceNotice>
  );
}

export const AddServiceContent = {
  show: () => PopupHost.show(<ServiceCode />, { unique: true, maskClosable: false }),

  /** Whoever is new here learns whom to ask. */
  showToNewcomer: () =>
    onceOnDevice('hasSeenServiceCode', () => {
      AddServiceContent.show();
    }),
};

const styles = StyleSheet.create({
  close: { position: 'absolute', top: 14, right: 14 },
  code: { padding: 12, backgroundColor: '#fff' },
});
