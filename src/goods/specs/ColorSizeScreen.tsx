import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { HighlightText } from '../../components/form/HighlightText';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { AppAlert } from '../../components/popup/AppAlert';
import { showCustomDoubleLineDlg } from '../../components/popup/InputDoubleLineDlg';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/events/EventBus';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import { TextUtl } from '../../core/texts/TextUtl';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { askToResetOrder } from '../classes/askToResetOrder';
import { MoveButtons } from '../classes/MoveButtons';
import { ColorSizeEditModal } from './ColorSizeEditModal';
import { ColorSizeEditStore } from './ColorSizeEditStore';
import { ColorSizeGroupCell, ColorSizeSelectedRecordItem, ShowType } from './ColorSizeGroupCell';
import { type ChosenSpec, ColorSizeStore, type SpecEntry } from './ColorSizeStore';
import { groupTypeOf, type SpecKind, specKinds, specText } from './specKinds';

interface Check {
  status: boolean;
  msg?: string;
}

interface Params {
  /** "choice" hands entries back, "edit" keeps the groups in order. */
  mode?: 'choice' | 'edit';
  hasSelectColors?: ChosenSpec[];
  hasSelectSizes?: ChosenSpec[];
  selectCallBack?: (chosen: ChosenSpec[]) => void;
  /** Refuses a choice with a message. */
  onValidCallBack?: (chosen: ChosenSpec[]) => Check;
  /** The first tap chooses. */
  singleSelection?: boolean;
  /** Sizes of several groups are no matter here. */
  isFilter?: boolean;
}

interface Props extends ScreenProps<Params | undefined> {
  kind: SpecKind;
}

const MOST_NAME_LETTERS = 8;
const MOST_ORDER_DIGITS = 3;

/** The colours or sizes of the shop in their groups. */
export const ColorSizeScreen = observer(function ColorSizeScreen(props: Props) {
  const { navigation, route, kind } = props;
  const params = route.params ?? {};
  const { selectCallBack, onValidCallBack, singleSelection, isFilter } = params;
  const { right, changed } = specKinds[kind];
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => {
    const created = new ColorSizeStore(kind);
    created.setSelects(kind === 'color' ? params.hasSelectColors : params.hasSelectSizes);
    created.setIsEdit(params.mode === 'edit');
    return created;
  });
  const { isEdit, isSorting, isShowDisable, listOriginal, searchText, searchResults, selects } =
    store;
  const isChoosing = !isEdit;
  const { unread } = useReading(() => store.load().then(store.sync));

  const renew = useRenewal(() => store.load());

  useEffect(() => {
    TextUtl.loadPinyin();
    const events = [changed, `SYNC_DICT_${groupTypeOf(kind)}`];
    return EventBus.on(events, renew);
  }, [renew, changed, kind]);

  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.isSorting,
    ask: askToResetOrder,
  });

  const mayEdit = () => PermissionSvc.hasPermissionAndShowMessage(right, t('hasNoPermission'));

  function addGroup() {
    if (!mayEdit()) return;
    showCustomDoubleLineDlg({
      title: specText(kind, 'addGroup'),
      subTitle: specText(kind, 'groupNameHint'),
      hint: t('name'),
      maxLength: longestName(MOST_NAME_LETTERS),
      hint1: t('showOrder'),
      maxLength1: MOST_ORDER_DIGITS,
      keyboardType1: 'number-pad',
      onConfirm(name, order) {
        const showOrder = order === '' ? 0 : Number.parseInt(order, 10);
        if (!(showOrder >= 0)) Toast.show(t('showOrderMustNumber'));
        else if (!name.trim()) Toast.show(t('addCheckTips'));
        else withLoading(() => store.saveGroup(name, showOrder)).catch(showError);
      },
    });
  }

  const editEntry = (parentCode: number, entry?: SpecEntry) => {
    if (mayEdit()) ColorSizeEditModal.show(new ColorSizeEditStore(store, parentCode, entry));
  };

  async function toggleSorting() {
    if (isSorting && !(await askToResetOrder())) return;
    store.setIsSorting(!isSorting);
    if (isSorting) store.load().catch(showError);
  }

  async function saveOrder() {
    if (!mayEdit()) return;
    try {
      await withLoading(store.saveShowOrder);
      Toast.success(t('sortSaveSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  function isAccepted(chosen: ChosenSpec[]) {
    const check = onValidCallBack?.(chosen);
    if (check?.status === false) AppAlert.alert(t('hint'), check.msg);
    return check?.status !== false;
  }

  function handBack(chosen: ChosenSpec[]) {
    selectCallBack?.(chosen);
    navigation.goBack();
  }

  function choose(entry: SpecEntry) {
    if (!singleSelection) store.toggleSelect(entry);
    else if (isAccepted([entry])) handBack([entry]);
  }

  function finish() {
    const chosen = store.orderedSelects;
    if (!isAccepted(chosen)) return;
    // Receipts with one line of sizes can't show those of several groups.
    const printsSizeHead = stores.commonStore.salesPrintSizehead === '1';
    const isMixed = store.selectedGroupCount > 1;
    if (kind === 'color' || !printsSizeHead || isFilter || !isMixed) {
      handBack(chosen);
      return;
    }
    AppAlert.alert(t('alertNoticeTitle'), t('noAdviceSelMulGroup'), [
      { text: t('cancel') },
      { text: t('save'), onPress: () => handBack(chosen) },
    ]);
  }

  const rightItems = isSorting ? [t('cancel')] : [t('addGroup'), ...(isEdit ? [t('sort')] : [])];
  const isSearching = isChoosing && searchResults.length > 0;

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={specText(kind, 'title')}
        onLeftClickHandler={leave}
        navigationRightItems={rightItems}
        onRightItemsClickHandler={(index) =>
          isSorting || index === 1 ? toggleSorting() : addGroup()
        }
        enableBackToHome={isEdit && !isSorting ? 'always' : 'ask'}
      />
      <DuoContentSafeAreaView>
        {isChoosing ? (
          <View style={styles.search}>
            <SearchBar
              hint={specText(kind, 'search')}
              value={searchText}
              onChangeText={store.setSearchText}
            />
          </View>
        ) : null}
        {isEdit && (!isSorting || kind === 'size') ? (
          <FormSwitchCell
            title={specText(kind, 'showStopped')}
            value={isShowDisable}
            onValueChange={store.toggleShowDisable}
          />
        ) : null}
        {isFilter ? null : <UseGuideView title={t('sortItemGuide')} storageKey="sortItems" />}
        <ScrollView
          contentContainerStyle={isSearching ? undefined : styles.groups}
          keyboardShouldPersistTaps="handled"
        >
          {isSearching ? (
            searchResults.map((entry) => (
              <View key={entry.key}>
                <ListViewTextArrowCell
                  arrowHidden
                  title={<HighlightText text={entry.codeName} keyword={searchText} isName />}
                  tapHandler={() => {
                    if (singleSelection) choose(entry);
                    else store.addItem(entry);
                    store.setSearchText('');
                  }}
                />
                <SeparatorLine />
              </View>
            ))
          ) : (
            <>
              {listOriginal.length ? null : unread}
              {store.isLoaded && !listOriginal.length ? (
                <EmptyView desc={t('noSpecGroupsYet')} />
              ) : null}
              {listOriginal.map((group, index) => (
                <ColorSizeGroupCell
                  key={group.key}
                  item={group}
                  showType={isShowDisable ? ShowType.all : ShowType.inUse}
                  isSelected={isChoosing ? store.isSelected : undefined}
                  onItemClick={isEdit ? (entry) => editEntry(group.codeValue, entry) : choose}
                  onAddClick={isSorting ? undefined : (parentCode) => editEntry(parentCode)}
                  onGroupEdit={
                    isEdit
                      ? () => {
                          if (mayEdit())
                            navigation.navigate(specKinds[kind].groupEditor, { group });
                        }
                      : undefined
                  }
                  isAllSelected={isChoosing && store.isGroupSelected(group)}
                  onAllSelectClick={isChoosing && !singleSelection ? store.toggleGroup : undefined}
                  accessory={
                    isSorting ? (
                      <MoveButtons
                        title={group.group}
                        index={index}
                        max={listOriginal.length}
                        onMove={(move) => store.moveGroup(group, move)}
                      />
                    ) : undefined
                  }
                />
              ))}
            </>
          )}
        </ScrollView>
        {isChoosing && !isSearching && (!singleSelection || selects.length) ? (
          <ColorSizeSelectedRecordItem items={selects} removeItem={store.toggleSelect} />
        ) : null}
        {isSorting ? <FormFooter text={t('saveSort')} onClick={saveOrder} /> : null}
        {isChoosing && !singleSelection ? <FormFooter text={t('done')} onClick={finish} /> : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    groups: { gap: 10 * ScreenScale.heightScale(), paddingVertical: 10 },
  });
}
