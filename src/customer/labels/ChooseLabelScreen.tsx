import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { Tick } from '../../components/icons/Tick';
import { PagedList } from '../../components/list/PagedList';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CustomerLabel } from '../card/VipCardApi';
import { ChooseLabelStore } from './ChooseLabelStore';
import { LabelEvents } from './CustomerLabelStore';
import { labelNameFault } from './CustomerLabelSvc';

interface Params {
  /** Chosen at first. */
  customerLabelData?: CustomerLabel[];
  /** The customer whose labels are saved. */
  id?: number | string;
  /** The page behind shows nothing of the customer but his labels. */
  flag?: boolean;
  /** Gets the choice; then nothing is saved here. */
  itemSelectedHandler?: (labels: CustomerLabel[]) => void;
}

/** Asks for the name of a new label until it is a good one and saved. */
export function askForLabel(store: ChooseLabelStore) {
  const saveKey = new SaveKey();
  PromptInputDialog.show({
    title: t('addCusLabel'),
    hint: t('cusLabelNameTip', { num: longestName(10) }),
    noDismissWhenCheckFail: true,
    async onConfirm(text) {
      const fault = labelNameFault(text);
      if (fault) throw new Error(fault);
      await withLoading(() => store.addCustomerLabel(text, saveKey));
      Toast.success(t('labelAdded'));
    },
  });
}

/** Chooses labels, for a customer or for a filter. */
const ChooseLabelScreen = observer(function ChooseLabelScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { customerLabelData, id, flag, itemSelectedHandler } = route.params ?? {};
  const [store] = useState(() => new ChooseLabelStore(customerLabelData));
  const mayAdd = PermissionSvc.hasPermission(Features.customer.add);

  async function save() {
    if (itemSelectedHandler) {
      itemSelectedHandler(store.ticked.rows);
      navigation.goBack();
      return;
    }
    try {
      await withLoading(() => store.handleOnSave(id as number));
      Toast.success(t('saveSuccess'));
      navigation.goBack();
      EventBus.emit(flag ? LabelEvents.SAVE_LABEL_CUSTOMER_EDIT : EventTypes.SAVE_LABEL_CUSTOMER);
    } catch (error) {
      showError(error as Error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('selLabel')}
        navigationRightItem={mayAdd ? t('add') : undefined}
        onRightClickHandler={() => askForLabel(store)}
      />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          estimatedItemSize={50}
          emptyText={t('noLabelInfo')}
          renderItem={({ item }) => <LabelRow store={store} label={item} />}
        />
        <FormFooter text={t(itemSelectedHandler ? 'confirm' : 'save')} onClick={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

export default ChooseLabelScreen;

const LabelRow = observer(function LabelRow(props: {
  store: ChooseLabelStore;
  label: CustomerLabel;
}) {
  const { store, label } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isSelected = store.ticked.has(label);
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="checkbox"
      aria-checked={isSelected}
      onPress={() => store.ticked.toggle(label)}
    >
      <Text style={styles.name}>{label.labelName}</Text>
      <Tick isOn={isSelected} />
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: {
      height: 50,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: texts(theme).name,
  });
}
