import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { SwipeRow } from '../../components/list/SwipeRow';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { IncomeEditStore } from './IncomeEditStore';
import { IncomeExpensesTypeStore } from './IncomeExpensesTypeStore';
import type { InExpType } from './InExpType';
import type { InExpCategory } from './incomeExpenseApi';

interface Params {
  /** The page of the editor that gets the category. */
  store: IncomeEditStore;
  inExpType: InExpType;
}

const LONGEST_NAME = 200;

/** Chooses what a bill is about, and keeps the list of these categories. */
export const IncomeExpensesTypeScreen = observer(function IncomeExpensesTypeScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store: page, inExpType } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new IncomeExpensesTypeStore(inExpType));
  const reload = () => store.reload().catch(showError);
  const { add: addRight, update, disable } = Features.inExpType;

  function pick(category: InExpCategory) {
    try {
      page.setCategory(category);
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  function askName(title: string, defaultText: string, save: (name: string) => Promise<unknown>) {
    PromptInputDialog.show({
      title,
      defaultText,
      maxLength: LONGEST_NAME,
      noDismissWhenCheckFail: true,
      hint: t(defaultText ? 'hintInputUpdate' : 'hintInputAdd'),
      onConfirm(text) {
        const name = text.trim();
        if (name) return withLoading(() => save(name));
        Toast.show(t('inputName'));
        return false;
      },
    });
  }

  function add() {
    if (!PermissionSvc.hasPermissionAndShowMessage(addRight, t('toastNoAddTypePermission'))) return;
    askName(t('add'), '', async (name) => {
      const category = await store.addType(name);
      // It was made for the bill that is being written.
      if (category && navigation.isFocused()) pick(category);
      else await loadInBackground(() => store.reload());
    });
  }

  function rename({ id, codeName }: InExpCategory) {
    if (!PermissionSvc.hasPermissionAndShowMessage(update, t('toastNoEditTypePermission'))) return;
    askName(t('titleUpdate'), codeName, async (name) => {
      await store.renameType(id, name);
      if (page.catId && page.type === codeName)
        page.setCategory({ codeName: name, bizCode: page.catId });
      await loadInBackground(() => store.reload());
    });
  }

  async function switchState({ id, flag }: InExpCategory) {
    if (!PermissionSvc.hasPermissionAndShowMessage(disable, t('toastNoStartPermission'))) return;
    try {
      const change = flag === 1 ? store.stopType : store.useType;
      const { msg } = await change(id);
      Toast.show(msg || t('operateSuccess'));
      await loadInBackground(() => store.reload());
    } catch (error) {
      Toast.show((error as Error).message);
    }
  }

  const renderCategory = ({ item }: { item: InExpCategory }) => {
    const isUsed = item.flag === 1;
    return (
      <SwipeRow
        rightActions={[
          { text: t('edit'), isSafe: true, onPress: () => rename(item) },
          {
            text: t(isUsed ? 'titleDisable' : 'startUse'),
            isSafe: !isUsed,
            onPress: () => switchState(item),
          },
        ]}
      >
        <Touchable style={styles.row} accessibilityRole="button" onPress={() => pick(item)}>
          <Text style={styles.name}>{item.codeName}</Text>
          {isUsed ? null : <IconFont {...IconConfigs.stopUsed} size={36} />}
        </Touchable>
      </SwipeRow>
    );
  };

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('titleType')}
        navigationRightItem={t('add')}
        onRightClickHandler={add}
      />
      <DuoContentSafeAreaView>
        <UseGuideView
          storageKey="incomeExpensesList"
          title={t('swipeLeftToEditAndStop')}
          rowCount={store.dataSource.length}
        />
        <SearchBar
          hint={t('searchByName')}
          value={store.searchKeyword}
          onChangeText={(text) => store.setSearchKeyword(text)}
          onSubmitSearch={reload}
        />
        <FormSwitchCell
          title={t('titleShowDisable')}
          value={store.showDisable}
          onValueChange={() => {
            store.toggleStopped();
            reload();
          }}
        />
        <PagedList store={store} renderItem={renderCategory} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...texts(theme).value, flexShrink: 1 },
  });
}
