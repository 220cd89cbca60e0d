import { useContext } from 'react';
import {
  ScrollView,
  StyleSheet,
  Text,
  TouchableOpacity,
  useWindowDimensions,
  View,
} from 'react-native';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { PopupHost } from '../../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { inUnits } from '../../../core/texts/unitText';
import type { BillFullLine } from '../BillFullRecord';
import { unitOf } from './GoodsGroupStore';

interface Props {
  item: BillFullLine;
  /** Price and quantity too. */
  isFull?: boolean;
}

/** Everything about one line. */
export const LineParticulars = {
  show: (item: BillFullLine, isFull = false) =>
    PopupHost.show(<Particulars item={item} isFull={isFull} />, { maskClosable: false }),
};

function Particulars({ item, isFull }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = Math.min(320, useWindowDimensions().width - 30);
  const rows: [title: string, value: string | number | undefined][] = [
    [t('styleCode'), item.dresCode],
    [t('name'), item.dresName],
    [stores.commonStore.spec1.name, item.vxCaption?.colorId],
    [stores.commonStore.spec2.name, item.vxCaption?.sizeId],
    ...(isFull
      ? ([
          [t('price'), moneyText(item.realPrice)],
          [t('num'), inUnits(item.num, unitOf(item))],
        ] as [string, string][])
      : []),
    [t('remark'), item.rem],
  ];
  return (
    <View style={[styles.card, { width }]}>
      <ScrollView>
        {rows.map(([title, value]) => (
          <FormEditorCell key={title} title={title} value={value} readOnly />
        ))}
      </ScrollView>
      <TouchableOpacity
        style={styles.button}
        accessibilityRole="button"
        onPress={() => popup.close()}
      >
        <Text style={styles.buttonText}>{t('close')}</Text>
      </TouchableOpacity>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    card: {
      maxHeight: 480,
      borderRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    button: {
      height: 48,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    buttonText: texts(theme).name,
  });
}
