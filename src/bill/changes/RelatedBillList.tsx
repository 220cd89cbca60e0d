import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { DateUtl } from '../../core/numbers/DateUtl';
import { HIDDEN } from '../../core/texts/hidden';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { RelatedBill, RelatedBillSvc } from './RelatedBillSvc';

type Request = (typeof RelatedBillSvc)[keyof typeof RelatedBillSvc];

class RelatedBillStore extends ListBaseStore<RelatedBill> {
  constructor(
    private readonly request: Request,
    private readonly owner: object,
  ) {
    super();
  }

  override formData(): ListParams {
    return { ...super.formData(), jsonParam: this.owner };
  }

  executeRequest(params: ListParams) {
    return this.request(params);
  }
}

interface Props {
  title: string;
  request: Request;
  /** Names the bill to which the others belong. */
  owner: object;
  onOpen: (bill: RelatedBill) => void;
  /** What a row is called, if not as its customer or shop. */
  nameOf?: (bill: RelatedBill) => string | undefined;
  /** What people may not see shows as "***". */
  hidesMoney?: boolean;
}

/** The bills that belong to another one. */
export function RelatedBillList({ title, request, owner, onOpen, nameOf, hidesMoney }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new RelatedBillStore(request, owner));
  // The bill beside it can be cancelled.
  useEffect(() => onMoneyMoved(() => store.reload().catch(() => undefined)), [store]);
  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute navigationTitleItem={title} statusBarStyle="dark-content" />
      <PagedList
        store={store}
        renderItem={({ item }) => (
          <TouchableOpacity
            style={styles.row}
            accessibilityRole="button"
            onPress={() => onOpen(item)}
          >
            <View style={styles.main}>
              <Text style={styles.name}>
                {nameOf?.(item) ?? (item.vxCaption?.compId || item.vxCaption?.shopId)}
              </Text>
              <Text
                style={styles.note}
              >{`${item.billNo} · ${DateUtl.dateText(item.proDate)}`}</Text>
            </View>
            <View style={styles.sums}>
              <Text style={styles.money}>{hidesMoney ? HIDDEN : moneyText(item.totalMoney)}</Text>
              {item.totalNum ? <Text style={styles.note}>{piecesText(item.totalNum)}</Text> : null}
            </View>
          </TouchableOpacity>
        )}
      />
    </DuoContentSafeAreaView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    main: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
    sums: { alignItems: 'flex-end', gap: 4 },
    money: text.amount,
  });
}
