import { action } from 'mobx';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, TouchableOpacity, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SlideModal } from '../../components/picker/SlideModal';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { inUnits } from '../../core/texts/unitText';
import type { ShippingSelectStore } from './ShippingSelectStore';
import { SimpleCheckBox } from './SimpleCheckBox';

/** The chosen bills by customer; a press takes one, or a whole customer, out of the choice. */
export const ChosenBills = {
  show: (store: ShippingSelectStore) =>
    SlideModal.show(<Chosen store={store} />, { slideModalType: 'bottom' }),
};

const Chosen = observer(function Chosen({ store }: { store: ShippingSelectStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const bills = [...store.chosen.values()];
  const customers = [...new Set(bills.map(({ dwid }) => dwid))];
  const remove = action((ids: number[]) => {
    for (const id of ids) store.chosen.delete(id);
    if (!store.chosen.size) SlideModal.hide();
  });
  return (
    <ScrollView
      style={[styles.sheet, { maxHeight: height * 0.6 }]}
      contentContainerStyle={{ paddingBottom: Math.max(16, bottom) }}
    >
      {customers.map((dwid) => {
        const own = bills.filter((bill) => bill.dwid === dwid);
        const all = () => remove(own.map(({ billid }) => billid));
        return [
          <TouchableOpacity key={dwid} style={styles.row} onPress={all}>
            <SimpleCheckBox checked onChange={all} />
            <Text style={styles.name}>{`${own[0].dwname} (${own.length})`}</Text>
          </TouchableOpacity>,
          ...own.map(({ billid, billNo, totalnum }) => (
            <TouchableOpacity
              key={`bill ${billid}`}
              style={[styles.row, styles.nested]}
              onPress={() => remove([billid])}
            >
              <SimpleCheckBox checked onChange={() => remove([billid])} />
              <Text style={styles.bill}>{billNo}</Text>
              <Text style={styles.note}>{inUnits(totalnum, stores.goodPropsStore.defUnit)}</Text>
            </TouchableOpacity>
          )),
        ];
      })}
    </ScrollView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      width: '100%',
      flexGrow: 0,
      paddingTop: 10,
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
    },
    nested: { paddingLeft: 44 },
    name: text.heading,
    bill: { ...text.body, flex: 1 },
    note: text.note,
  });
}
