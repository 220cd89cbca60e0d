import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { FormFooter } from '../../components/form/FormFooter';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { StaffList } from '../../staff/picker/StaffList';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';
import { StaffUpdateStore } from './StaffUpdateStore';

interface Params {
  /** The sale on the page before. */
  details: SaleBillDetailsStore;
}

/** Gives a saved sale to those who made it, also when nothing else of it can be changed any more. */
export const StaffUpdateScreen = observer(function StaffUpdateScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new StaffUpdateStore(route.params.details));
  const { picker } = store;

  useEffect(() => {
    store.load().catch(showError);
  }, [store]);

  async function save() {
    try {
      await withLoading(() => store.save());
      Toast.success(t('saveSuccess'));
      EventBus.emit(EventTypes.SYNC_SALE);
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute navigationTitleItem={t('changeSalesperson')} />
      <SearchBar
        hint={t('searchByNameOrPhone')}
        value={picker.searchToken}
        onChangeText={(text) => {
          picker.setSearchToken(text);
          picker.loadStaffs().catch(showError);
        }}
      />
      <StaffList
        staffs={picker.staffsList}
        keyword={picker.searchToken}
        chosen={picker.selectedStaff}
        onPress={(staff) => store.toggle(staff)}
      />
      <Text style={styles.chosen} numberOfLines={1}>
        {captioned(t('salesperson'), picker.staffDes.trim())}
      </Text>
      <FormFooter text={t('save')} disabled={!store.canSave} onClick={save} />
    </DuoContentSafeAreaView>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    chosen: { ...texts(theme).body, paddingHorizontal: 16, paddingTop: 10 },
  });
}
