import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { Tick } from '../../components/icons/Tick';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import type { GoodsRow } from '../GoodsRow';
import { GoodsBadges } from '../list/GoodsBadges';
import { salePriceText } from '../prices/salePriceOf';
import type { GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';

interface Props {
  store: GoodsBatchOptionsStore;
  model: GoodsRow;
}

const PICTURE_SIZE = 70;

/** A style that can be ticked: a tick draws only its own row again. */
export const GoodsBatchOptionsCell = observer(function GoodsBatchOptionsCell(props: Props) {
  const { store, model } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, docId = '', matchedTokens, vxCaption, invNum = 0 } = model;
  const isTicked = store.ticked.has(model);
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="checkbox"
      accessibilityLabel={`${name} ${code}`}
      aria-checked={isTicked}
      onPress={() => store.toggle(model)}
    >
      <Tick isOn={isTicked} />
      <KZImageView
        name={name}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURLWithWH(docId.split(',')[0], PICTURE_SIZE, PICTURE_SIZE)}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <View style={styles.title}>
          <HighlightText
            style={styles.name}
            numberOfLines={1}
            text={name}
            keywords={matchedTokens}
          />
          <GoodsBadges {...model} />
        </View>
        <HighlightText style={styles.code} numberOfLines={1} text={code} keywords={matchedTokens} />
        <Text style={styles.code}>
          {`${t('inventory')} ${inUnits(invNum, vxCaption?.unit || stores.goodPropsStore.defUnit)}`}
        </Text>
      </View>
      <Text style={styles.price}>{salePriceText(model)}</Text>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 8 },
    texts: { flex: 1, gap: 5 },
    title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
    name: { ...text.value, flexShrink: 1, fontWeight: '500' },
    code: text.note,
    price: { ...text.body, fontWeight: '600' },
  });
}
