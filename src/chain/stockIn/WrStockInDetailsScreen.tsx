import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type DistributionBill, keysOf } from './DistributionBill';
import { type DifferenceGroup, WrStockInDetailsStore } from './WrStockInDetailsStore';

interface Params {
  bill: DistributionBill;
  isWr: boolean;
}

/** What the sender has changed of a bill that is in stock; from here it is taken in anew. */
export const WrStockInDetailsScreen = observer(function WrStockInDetailsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { bill, isWr } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new WrStockInDetailsStore());
  const { purBillId } = bill;
  const { emptiness } = useReading(() =>
    store.fetchBillDetails({ ...keysOf(bill), ...(isWr && { purBillId }) }),
  );
  const { dataSource } = store;
  const { main } = dataSource ?? {};
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={bill.billNo} />
      <DuoContentSafeAreaView>
        <Text style={styles.notice}>{t('distributionChanged')}</Text>
        <Cells title={t('goods')} before={t('beforeChange')} after={t('afterChange')} isHead />
        <FlatList
          style={styles.fill}
          data={dataSource?.details ?? []}
          keyExtractor={({ chainSpuId }) => String(chainSpuId)}
          renderItem={({ item }) => <DetailItemView group={item} />}
          ListEmptyComponent={emptiness}
        />
        {main ? (
          <View style={styles.foot}>
            <Cells
              title={t('total')}
              before={piecesText(main.beforeNum ?? 0)}
              after={piecesText(main.afterNum ?? 0)}
            />
            {main.beforeMoney !== undefined && main.afterMoney !== undefined ? (
              <Cells
                title={t('money')}
                before={moneyText(main.beforeMoney)}
                after={moneyText(main.afterMoney)}
              />
            ) : null}
            <FormFooter
              text={t('scanStorageContinueStorage')}
              onClick={() => navigation.replace('ChainDistBillDetailScreen', { bill, isWr })}
            />
          </View>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function DetailItemView({ group }: { group: DifferenceGroup }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const seesMoney = PermissionSvc.hasGeneralPermission(Generals.purprice);
  const said = (num: number, price?: number) =>
    [piecesText(num), seesMoney && num && price !== undefined && moneyText(price)]
      .filter(Boolean)
      .join('  ');
  return (
    <View style={styles.group}>
      <Text style={styles.name}>{`${group.dresName ?? ''}  ${group.dresCode ?? ''}`}</Text>
      {group.details.map(({ color, size, beforeNum, beforePrice, afterNum, afterPrice }) => (
        <Cells
          key={`${color} ${size} ${beforeNum} ${afterNum}`}
          title={`${color} ${size}`}
          before={said(beforeNum, beforePrice)}
          after={said(afterNum, afterPrice)}
        />
      ))}
    </View>
  );
}

interface CellsProps {
  title: string;
  before: string;
  after: string;
  isHead?: boolean;
}

function Cells({ title, before, after, isHead }: CellsProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.cells}>
      <Text style={[styles.cell, styles.first]}>{title}</Text>
      <Text style={[styles.cell, styles.before]}>{before}</Text>
      <Text style={[styles.cell, !isHead && styles.after]}>{after}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    fill: { flex: 1 },
    notice: { ...text.note, padding: 12, color: colors.qk_orangeColor },
    group: {
      marginTop: 10,
      paddingTop: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.name, paddingHorizontal: 12 },
    cells: {
      minHeight: 40,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cell: { ...text.body, flex: 1, textAlign: 'right' },
    first: { textAlign: 'left' },
    before: { color: colors.qk_tertiaryInfoColor },
    after: { color: colors.qk_primaryInfoColor, fontWeight: '500' },
    foot: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
