import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, useWindowDimensions, View } from 'react-native';
import { RefreshableList } from '../../components/list/RefreshableList';
import { BackPress } from '../../components/popup/BackPress';
import { PopupHost, type PopupOptions } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { SystemParamKeys } from '../../core/parameters/SystemParamKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { InventoryRemindStore, type ModifiedSku, type ShortSku } from './InventoryRemindStore';

interface Props {
  data: readonly ShortSku[];
  /** The wholesaler lacks it, not the head office. */
  isWr: boolean;
  autoModifyClick: (skus: ModifiedSku[]) => void;
  confirmClick: () => void;
}

/** Says what the upstream has too little of. Whoever opened it closes it. */
function InventoryRemind({ data, isWr, autoModifyClick, confirmClick }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const window = useWindowDimensions();
  const [store] = useState(() => new InventoryRemindStore(data));
  const [showsStock] = useState(
    () => stores.commonStore.systemParam[SystemParamKeys.show_chain_stock] === '1',
  );

  const stockCell = (stockNum: number) => {
    if (!showsStock && stockNum !== 0) return <Text style={styles.cell}>{t('insufficient')}</Text>;
    return (
      <Text style={styles.cell}>
        {`${t(isWr ? 'Upstream inventory' : 'headquartersStock')} `}
        <Text style={styles.num}>{stockNum}</Text>
      </Text>
    );
  };

  return (
    <View style={[styles.box, { maxHeight: window.height - 32 }]}>
      <BackPress />
      <Text style={styles.title}>
        {t(
          isWr
            ? 'The system monitors that the upstream inventory of the following goods is not enough to support the quantity you filled'
            : 'headquartersInventoryInsufficient',
        )}
      </Text>
      <View style={styles.list}>
        <RefreshableList
          data={store.dataSource}
          estimatedItemSize={44}
          headFreshEnable={false}
          keyExtractor={({ skuId }) => skuId}
          renderItem={({ item }) => (
            <View style={styles.row}>
              <Text style={styles.cell}>{item.colorName}</Text>
              <Text style={styles.cell}>{item.sizeName}</Text>
              {stockCell(item.stockNum)}
            </View>
          )}
        />
      </View>
      <View style={styles.foot}>
        <TouchableOpacity
          style={styles.half}
          accessibilityRole="button"
          onPress={() => autoModifyClick(store.autoModifySkus)}
        >
          <Text style={styles.answer}>{t('automaticModification')}</Text>
        </TouchableOpacity>
        <TouchableOpacity
          style={[styles.half, styles.right]}
          accessibilityRole="button"
          onPress={() => confirmClick()}
        >
          <Text style={[styles.answer, styles.num]}>{t('insistSubmissions')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

export const InventoryRemindModal = {
  show: (props: Props, options: Pick<PopupOptions, 'onAbandoned'> = {}) => {
    PopupHost.show(<InventoryRemind {...props} />, {
      maskClosable: false,
      unique: true,
      ...options,
      containerStyle: { alignItems: 'center', justifyContent: 'center' },
    });
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const rule = { borderColor: colors.qk_primarySeparatorColor };
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      height: 370,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.value, padding: 16, textAlign: 'center' },
    list: { flex: 1 },
    row: {
      ...rule,
      minHeight: 44,
      paddingVertical: 6,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 8,
      borderBottomWidth: StyleSheet.hairlineWidth,
    },
    cell: { ...text.body, flex: 1, textAlign: 'center' },
    num: { color: colors.qk_primaryColor },
    foot: { ...rule, height: 50, flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth },
    half: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    right: { ...rule, borderLeftWidth: StyleSheet.hairlineWidth },
    answer: { ...text.label, color: colors.qk_secondaryInfoColor },
  });
}
