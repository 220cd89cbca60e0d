import { LinearGradient } from 'expo-linear-gradient';
import { useRef } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { SlideModal } from '../../components/picker/SlideModal';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { SharePanel } from '../../components/picture/SharePanel';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { salePriceText } from '../../goods/prices/salePriceOf';
import type { FlashSale } from './SecondKillApi';

interface Props {
  sale: FlashSale;
  /** Where customers buy it. */
  address: string;
}

const WIDEST = 375;

/** A flash sale as a picture for customers, with the way to the mall in its code. */
function SharePoster({ sale, address }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const width = Math.min(WIDEST, useWindowDimensions().width - 80);
  const size = width - 32;
  const poster = useRef<View>(null);
  const { goodsItem, execNum, startDate, endDate } = sale;
  const [cover] = goodsItem.docId?.split(',') ?? [];

  return (
    <View style={styles.sheet}>
      <View ref={poster} collapsable={false} style={[styles.poster, { width }]}>
        <Text style={styles.title}>{stores.commonStore.shopDetail?.name}</Text>
        <Text style={styles.subTitle}>
          {[startDate, endDate].map(DateUtl.monthDayTimeText).join(' ~ ')}
        </Text>
        <View>
          <KZImageView
            name={goodsItem.name}
            style={{ width: size, height: size }}
            source={getUrlFromAllByHeight.docURLWithWH(cover, size, size)}
            userInteractionEnabled={false}
          />
          <LinearGradient
            colors={['#d1441f', '#c5331d']}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 0 }}
            style={[styles.band, { height: (size * 50) / 243 }]}
          >
            <Text style={styles.price}>{moneyText(execNum)}</Text>
            <Text style={styles.former}>{salePriceText(goodsItem)}</Text>
          </LinearGradient>
        </View>
        <View style={styles.footer}>
          <View style={styles.goods}>
            <Text style={styles.name} numberOfLines={2}>
              {goodsItem.name}
            </Text>
            <Text style={styles.subTitle}>{t('scanToBuy')}</Text>
          </View>
          <KZQRCodeImage value={address} size={64} />
        </View>
      </View>
      <SharePanel picture={poster} link={{ title: goodsItem.name, url: address }} />
    </View>
  );
}

export const ShareModal = {
  show: (params: Props) =>
    SlideModal.show(<SharePoster {...params} />, { slideModalType: 'bottom', maskClosable: true }),
};

const DARK = '#333333';

function getStyles(theme: Theme) {
  const text = texts(theme);
  // The poster is a picture for others: it looks the same on a dark screen.
  return StyleSheet.create({
    sheet: { width: '100%', alignItems: 'center', gap: 16 },
    poster: { padding: 16, gap: 8, borderRadius: 12, backgroundColor: '#FFFFFF' },
    title: { ...text.body, fontWeight: '500', textAlign: 'center', color: DARK },
    subTitle: { ...text.caption, textAlign: 'center', color: '#666666' },
    band: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingLeft: 20,
    },
    price: { ...text.figure, color: '#FFFFFF' },
    former: { ...text.body, textDecorationLine: 'line-through', color: '#FFFFFF' },
    footer: { minHeight: 74, flexDirection: 'row', alignItems: 'center', gap: 10 },
    goods: { flex: 1, alignItems: 'flex-start', gap: 6 },
    name: { ...text.body, color: DARK },
  });
}
