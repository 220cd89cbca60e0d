import { StyleSheet, View } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AddressBookView } from './AddressBookView';
import type { ContactItem } from './contactSections';

interface Params {
  result: (chosen: ContactItem[]) => void;
}

/** Takes a name and a number from the phone's address book. */
export function StaffFromAddressScreen({ navigation, route }: ScreenProps<Params>) {
  const { colors } = useTheme();

  function choose(chosen: ContactItem[]) {
    route.params.result(chosen);
    navigation.goBack();
  }

  return (
    <View style={[styles.page, { backgroundColor: colors.qk_primaryBackgroundColor }]}>
      <NavigationHeaderWithRoute navigationTitleItem={t('addressBookImport')} />
      <DuoContentSafeAreaView style={styles.page}>
        <AddressBookView selectedHandler={choose} />
      </DuoContentSafeAreaView>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
