import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { HighlightText } from '../../components/form/HighlightText';
import { PagedList } from '../../components/list/PagedList';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import { GoodsInvWarnStore } from './GoodsInvWarnStore';
import { openStockOf } from './openStockOf';
import type { WarnedGoods } from './StockSvc';

const PICTURE = 56;

const COLUMNS: [field: 'stockNum' | 'lower' | 'upper' | 'diffNum', title: TextKey][] = [
  ['stockNum', 'stock'],
  ['lower', 'lowerBound'],
  ['upper', 'upperBound'],
  ['diffNum', 'difference'],
];

interface Props {
  navigation: ScreenProps['navigation'];
}

/** Goods of which there are fewer than there should be, or more. */
export const GoodsInvWarnScreen = observer(function GoodsInvWarnScreen({ navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsInvWarnStore());
  return (
    <View style={styles.page}>
      <ListFilters
        store={store}
        navigation={navigation}
        historyKey="GoodsInvWarnScreen"
        hint={t('searchByNameDresscode')}
      />
      <View style={[styles.row, styles.head]}>
        <Text style={[styles.headText, styles.goods]}>{t('goods')}</Text>
        {COLUMNS.map(([field, title]) => (
          <FittingText key={field} style={[styles.headText, styles.cell]}>
            {t(title)}
          </FittingText>
        ))}
      </View>
      <View style={styles.page}>
        <PagedList
          store={store}
          estimatedItemSize={80}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => (
            <Row
              item={item}
              keyword={store.searchToken}
              onPress={() => openStockOf(navigation, item.tenantSpuId)}
            />
          )}
        />
      </View>
    </View>
  );
});

interface RowProps {
  item: WarnedGoods;
  keyword: string;
  onPress: () => void;
}

function Row({ item, keyword, onPress }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, colorId, sizeId, vxCaption = {}, matchedTokens } = item;
  const sought = { keyword, keywords: matchedTokens, numberOfLines: 1 };
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
      <View style={[styles.goods, styles.subject]}>
        <KZImageView
          name={name}
          style={styles.picture}
          source={goodsPicture(item, PICTURE).source}
          userInteractionEnabled={false}
        />
        <View style={styles.texts}>
          <HighlightText style={styles.name} text={name} {...sought} />
          <HighlightText style={styles.note} text={code} {...sought} />
          {colorId || sizeId ? (
            <Text style={styles.note} numberOfLines={1}>
              {`${vxCaption.colorId ?? ''} ${vxCaption.sizeId ?? ''}`}
            </Text>
          ) : null}
          {vxCaption.shopId ? (
            <Text style={styles.note} numberOfLines={1}>
              {vxCaption.shopId}
            </Text>
          ) : null}
        </View>
      </View>
      {COLUMNS.map(([field]) => (
        <Text
          key={field}
          style={[styles.figure, styles.cell, field === 'diffNum' && styles.difference]}
        >
          {item[field] || (field === 'stockNum' ? 0 : '-')}
        </Text>
      ))}
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 12,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { backgroundColor: colors.qk_primaryBackgroundColor },
    headText: text.caption,
    goods: { flex: 3.6 },
    subject: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 4 },
    texts: { flex: 1, gap: 3 },
    name: text.body,
    note: text.caption,
    cell: { flex: 1, minWidth: 0, marginLeft: 4, textAlign: 'center' },
    figure: { ...text.body, color: colors.qk_primaryInfoColor },
    difference: { color: colors.qk_primaryColor },
  });
}
