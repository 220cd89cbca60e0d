import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { billKind } from '../billKinds';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { useBuyRecords } from './useBuyRecords';

interface Props {
  billStore: PickerEditorStore;
  goodsItem: GoodsItem;
}

/** Whether the bill has somebody who may have dealt in goods before. */
export const hasBuyRecords = ({ billType, customer }: PickerEditorStore) =>
  Boolean(customer && billKind(billType).party);

/** Opens what the bill's customer or supplier dealt in the goods before. */
export const BuyRecordsButton = observer(function BuyRecordsButton(props: Props) {
  const { billStore, goodsItem } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { openBuyRecords, buyRecords } = useBuyRecords(billStore);
  if (!hasBuyRecords(billStore)) return null;

  return (
    <>
      <Touchable
        style={styles.buyRecordsWrapper}
        hitSlop={8}
        accessibilityRole="button"
        onPress={() => openBuyRecords(goodsItem)}
      >
        <Text style={styles.text}>{t('buyRecords')}</Text>
      </Touchable>
      {buyRecords}
    </>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    buyRecordsWrapper: {
      paddingHorizontal: 8,
      paddingVertical: 3,
      borderRadius: 5,
      borderWidth: StyleSheet.hairlineWidth * 2,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    text: { ...text.caption, color: colors.qk_secondaryInfoColor },
  });
}
