import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../components/form/Touchable';
import { SlideModal } from '../components/picker/SlideModal';
import { PopupHost } from '../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import type { OrderedGoods } from './OrderSvc';

interface Props {
  dresName?: string;
  skus: OrderedGoods[];
}

/** What was ordered of a style, by colour and size. */
export const OrderGoodsPopup = {
  show: (props: Props) => SlideModal.show(<OrderGoods {...props} />, { slideModalType: 'bottom' }),
};

const linesOf = (skus: OrderedGoods[], colorId?: number) =>
  skus.filter((sku) => sku.colorId === colorId);

function OrderGoods({ dresName = '', skus }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const { spec1, spec2 } = stores.commonStore;
  const colors = new Map(skus.map(({ colorId }) => [colorId, linesOf(skus, colorId)]));
  return (
    <View style={[styles.sheet, { paddingBottom: Math.max(16, bottom) }]}>
      <View style={styles.head}>
        <Text style={styles.name} numberOfLines={1}>
          {dresName}
        </Text>
        <Touchable accessibilityRole="button" hitSlop={12} onPress={() => PopupHost.hide()}>
          <Text style={styles.close}>{t('close')}</Text>
        </Touchable>
      </View>
      <View style={styles.bar}>
        {[spec1.name, spec2.name, t('orderGoodsNum'), t('notDeliveryNumber')].map((title) => (
          <Text key={title} style={[styles.cell, styles.title]}>
            {title}
          </Text>
        ))}
      </View>
      <ScrollView style={{ maxHeight: height / 2 }}>
        {Array.from(colors, ([colorId, lines]) => (
          <View key={colorId} style={styles.group}>
            <Text style={[styles.cell, styles.color]}>{lines[0].vxCaption?.colorId}</Text>
            <View style={styles.lines}>
              {lines.map(({ sizeId, vxCaption, orderNum = 0, undeliverNum = 0 }) => (
                <View key={sizeId} style={styles.line}>
                  <Text style={styles.cell}>{vxCaption?.sizeId ?? ''}</Text>
                  <Text style={styles.cell}>{orderNum}</Text>
                  <Text style={styles.cell}>{undeliverNum}</Text>
                </View>
              ))}
            </View>
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      width: '100%',
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    head: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    name: { ...text.heading, maxWidth: '80%' },
    close: text.link,
    bar: { flexDirection: 'row', minHeight: 36, alignItems: 'center' },
    cell: { ...text.body, flex: 1, textAlign: 'center' },
    title: text.note,
    group: {
      flexDirection: 'row',
      alignItems: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    color: { flex: 1 },
    lines: { flex: 3 },
    line: { flexDirection: 'row', minHeight: 40, alignItems: 'center' },
  });
}
