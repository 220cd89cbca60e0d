import { observer } from 'mobx-react-lite';
import { useContext, useState } from 'react';
import { FlatList, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { PersonRow } from '../../components/picker/PersonRow';
import { PopupContext } from '../../components/popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import type { Customer } from '../CustomerApiSvc';
import type { CustomerRecordStore } from './CustomerRecordStore';

interface Props {
  store: CustomerRecordStore;
}

/** The ticked customers of all searches. They stay listed until the sheet closes, to be ticked again. */
export const SelectedCustomersSheet = observer(function SelectedCustomersSheet({ store }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [customers] = useState(() => [...store.selectedCusts.values()]);
  return (
    <View style={[styles.sheet, { width, height: height * 0.7, paddingBottom: bottom }]}>
      <View style={styles.header}>
        <Text style={styles.title}>{`${t('alreadySel')}(${store.selectCustNum})`}</Text>
        <Touchable hitSlop={10} accessibilityRole="button" onPress={() => popup.close()}>
          <Text style={styles.close}>{t('close')}</Text>
        </Touchable>
      </View>
      <FlatList
        data={customers}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => <SelectedCustomer store={store} customer={item} />}
      />
    </View>
  );
});

const SelectedCustomer = observer(function SelectedCustomer(props: Props & { customer: Customer }) {
  const { store, customer } = props;
  return (
    <PersonRow
      name={customer.userName}
      description={customer.mobile}
      isChecked={store.selectedCusts.has(String(customer.id))}
      onPress={() => store.toggleItem(customer)}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    sheet: {
      maxWidth: 640,
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      height: 44,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: texts(theme).name,
    close: texts(theme).link,
  });
}
