/*
 * Loads a saved sale and opens it in the sale editor for changes. A press fetches the bill whose
 * id is in the address, turns the reply into a BillModel and passes that to the editor route as
 * its data. The page itself holds no state.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BillApiSvc } from '../../bill/editor/BillApiSvc';
import { BillModel } from '../../bill/editor/BillModel';
import billRoutes from '../../bill/routes';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { address } from '../openDemoShop';
import { shopEntry } from '../shopEntry';

/** A saved sale, whose id comes as "&billId=", is changed. */
export default shopEntry(SavedSale, billRoutes);

function SavedSale({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);

  // Navigation comes last, so the editor receives a bill that already has its details. If the
  // request fails, the editor is not opened.
  async function edit() {
    const { data } = await BillApiSvc.fetchBill({
      wrapper: true,
      jsonParam: { id: address.get('billId'), isPend: 0 },
    });
    // The model starts from the main record alone; applyDetail then takes the whole reply, so both
    // calls are needed to fill the bill.
    const bill = new BillModel(data.main);
    bill.applyDetail(data);
    navigation.navigate('SaleBillEditor', { type: 'edit', data: bill });
  }

  return (
    <View style={styles.page}>
      <Pressable role="button" onPress={edit}>
        <Text style={styles.button}>修改销售单</Text>
      </Pressable>
    </View>
  );
}

/**
 * The primary colour follows the spread so that it replaces any colour text.name brings along.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, padding: 20, backgroundColor: colors.qk_primaryBackgroundColor },
    button: { ...text.name, color: colors.qk_primaryColor },
  });
}
