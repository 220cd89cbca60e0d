import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { useCanShare } from '../../components/picture/useCanShare';
import { saveView, shareView } from '../../components/picture/viewPicture';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { writtenDay } from '../../core/texts/writtenDay';
import { track } from '../../core/usage/track';

interface OrderShowcase {
  shopName: string;
  amount: number;
  itemCount: number;
  customerName?: string;
  dealTime: string;
  dateStr: string;
  shopAddress?: string;
  /** The screen it was opened from, for the usage statistics. */
  trackFrom?: string;
}

/** A sale as a poster, which the shop shows its customers as a picture. */
export function OrderShowcasePosterView(props: OrderShowcase) {
  const { shopName, amount, itemCount, customerName, dealTime, dateStr, shopAddress } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const poster = useRef<View>(null);
  const canShare = useCanShare();
  const note = (path3: string) =>
    track('ORDER_SHOWCASE', { path1: 'sale', path2: props.trackFrom, path3 });

  function share() {
    note('分享');
    return shareView(poster);
  }

  function save() {
    note('保存图片');
    return saveView(poster);
  }

  return (
    <View style={styles.column}>
      <View ref={poster} collapsable={false} style={styles.poster}>
        <Text style={styles.shop}>{shopName}</Text>
        <Text style={styles.amount}>{moneyText(amount)}</Text>
        {itemCount ? <Text style={styles.line}>{`${t('quantity')} ${itemCount}`}</Text> : null}
        {customerName ? (
          <Text style={styles.line}>{`${t('customer')} ${customerName}`}</Text>
        ) : null}
        <Text style={styles.line}>{`${writtenDay(dateStr)} ${dealTime}`}</Text>
        {shopAddress ? <Text style={styles.address}>{shopAddress}</Text> : null}
      </View>
      <View style={styles.buttons}>
        {canShare ? <ConfirmButton text={t('share')} onPress={share} /> : null}
        <ConfirmButton isOutlined={canShare} text={t('saveToAlbum')} onPress={save} />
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

OrderShowcasePosterView.show = (props: OrderShowcase) =>
  PopupHost.show(<OrderShowcasePosterView {...props} />, { unique: true, maskClosable: true });

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    column: { width: 300, alignItems: 'center', gap: 20 },
    poster: {
      width: 300,
      paddingVertical: 32,
      paddingHorizontal: 24,
      alignItems: 'center',
      gap: 10,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    shop: { ...text.title, textAlign: 'center' },
    amount: { ...text.title, marginVertical: 12, fontSize: 36 },
    line: { ...text.body, textAlign: 'center', color: colors.qk_primaryInfoColor },
    address: { ...text.note, marginTop: 12, textAlign: 'center' },
    buttons: { alignSelf: 'stretch', gap: 12 },
  });
}
