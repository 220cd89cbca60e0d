import { StyleSheet, Text, View } from 'react-native';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';

/** What the maker's representative scans when visiting the shop. */
function visitCode() {
  const { user } = stores.userStore;
  return JSON.stringify({
    shopname: user?.shopName,
    interfaceid: 'cs-SalesPatrolSvc',
    typeid: '1',
    sn: user?.uniCode,
    createoptime: DateUtl.currentTime(),
    minutes: '30',
    satisfyid: '20',
  });
}

function CruiseShopContent({ modalWidth }: { modalWidth: number }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.content}>
      <Text style={styles.title}>{t('thanksAndServeWholeheartedly')}</Text>
      <KZQRCodeImage value={visitCode()} size={modalWidth / 2} />
      <Text style={styles.subtitle}>{t('helperScanTopQrCode')}</Text>
    </View>
  );
}

export function ResponsiveCruiseShopModal() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const modalWidth = ScreenScale.useGlobalModalWidth();
  return (
    <View style={[styles.body, { width: modalWidth }]}>
      <CruiseShopContent modalWidth={modalWidth} />
    </View>
  );
}

/** The code that tells a visiting representative which shop this is. */
export const SalesPatrolPopup = {
  async show() {
    await PopupHost.hide();
    PopupHost.show(<ResponsiveCruiseShopModal />, { unique: true, maskClosable: true });
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    body: {
      paddingVertical: 20,
      borderRadius: 8,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    content: { alignItems: 'center' },
    title: {
      ...text.title,
      marginBottom: 45,
      paddingHorizontal: 16,
      textAlign: 'center',
      lineHeight: 30,
    },
    subtitle: { ...text.caption, marginTop: 15, color: colors.qk_primaryInfoColor },
  });
}
