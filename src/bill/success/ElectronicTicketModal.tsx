import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { KZImageView } from '../../components/picture/KZImageView';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ElectronicTicket } from './ElectronicTicketSvc';

interface Props extends ElectronicTicket {
  /** Ends that, and gives the ticket as it is then. */
  onUnbind?: () => Promise<ElectronicTicket>;
  /** The next customer is waiting. */
  onNextBill?: () => void;
}

/** Lets the customer take the bill along on his phone. */
export function ElectronicTicketModal({ onUnbind, onNextBill, ...given }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [ticket, setTicket] = useState<ElectronicTicket>(given);

  async function unbind() {
    if (!onUnbind) return;
    try {
      await userAlert({ message: t('unbindTicketSure'), confirmBtnTxt: t('unbindTicket') });
      setTicket(await withLoading(onUnbind));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={styles.column}>
      <View style={styles.card}>
        <Text style={styles.title}>{t('electronicTicket')}</Text>
        {ticket.ebUserShopId && onUnbind ? (
          <>
            {ticket.avatar ? (
              <KZImageView
                style={styles.avatar}
                source={{ uri: ticket.avatar }}
                userInteractionEnabled={false}
              />
            ) : null}
            <Text style={styles.tip}>{t('ticketGoesTo')}</Text>
            <Text style={styles.title}>{ticket.nickName}</Text>
            <Touchable accessibilityRole="button" hitSlop={12} onPress={unbind}>
              <Text style={styles.link}>{t('unbindTicket')}</Text>
            </Touchable>
          </>
        ) : (
          <>
            <KZQRCodeImage value={ticket.qrCode} size={200} />
            <Text style={styles.tip}>{t('scanForTicket')}</Text>
          </>
        )}
        {onNextBill ? (
          <ConfirmButton
            style={styles.next}
            text={t('billAgain')}
            onClick={async () => {
              await PopupHost.hide();
              onNextBill();
            }}
          />
        ) : null}
      </View>
      <Touchable
        hitSlop={10}
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={() => PopupHost.hide()}
      >
        <IconFont name="ic_close2" size={32} color="#ffffff" />
      </Touchable>
    </View>
  );
}

ElectronicTicketModal.show = (props: Props) =>
  PopupHost.show(<ElectronicTicketModal {...props} />, { maskClosable: false });

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    column: { alignItems: 'center', gap: 24 },
    card: {
      width: 280,
      maxWidth: '100%',
      padding: 24,
      borderRadius: 12,
      alignItems: 'center',
      gap: 18,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, fontWeight: '500' },
    tip: { ...text.body, textAlign: 'center', color: colors.qk_tertiaryInfoColor },
    avatar: { width: 72, height: 72, borderRadius: 36 },
    link: text.link,
    next: { alignSelf: 'stretch' },
  });
}
