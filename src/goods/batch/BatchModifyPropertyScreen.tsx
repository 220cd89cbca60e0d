/*
 * Lets the user pick one property, enter its new value and start the change for many goods.
 * BatchPropertyStore holds the picked property and the value, and the page shows either the list
 * of properties or the field for the current one, depending on whether one is picked. Saving goes
 * through a fixed order: check for something missing, ask for confirmation, run the change, then
 * leave. The run itself belongs to the options store that the route brings, which is separate from
 * the store made here.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DiscountCell } from '../../components/form/DiscountCell';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import type { ListParams } from '../../components/list/ListBaseStore';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';
import { partFault } from '../../core/texts/writtenDiscount';
import type { CustomerItem } from '../../customer/CustomerItem';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsPropsAdjustApi } from '../props/GoodsPropsAdjustApi';
import type { PropsEntry } from '../props/PropsEntry';
import { BatchPropertyStore, getPropertyList } from './BatchPropertyStore';
import { tellStarted, trackBatch } from './batchActions';
import type { GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';

interface Params {
  store: GoodsBatchOptionsStore;
  /** The chosen goods; none for all that the list found. */
  spus: { id: number | string; code: string }[];
  /**
   * Shown as the number of goods when `spus` is empty; otherwise the length of `spus` counts.
   */
  allNum: number;
  queryParams: ListParams;
}

/** Gives one property of many goods a new value. */
export const BatchModifyPropertyScreen = observer(function BatchModifyPropertyScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store, spus, allNum, queryParams } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Made once from the route, so the goods stay the same while the user switches between
  // properties. Ids 3 and 8 become "3,8".
  const [change] = useState(
    () =>
      new BatchPropertyStore({
        tenantSpuIds: spus.map(({ id }) => id).join(),
        spuQryParam: queryParams,
      }),
  );
  // The function itself is passed, so React calls it for the first render only and the list stays
  // the same while the page is open.
  const [allowProperty] = useState(getPropertyList);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => change.isDirty });
  const { currentProperty: current } = change;

  async function save() {
    endEditing();
    // `lack` is the text to show when something is missing, and it ends the save before any
    // question is asked.
    if (change.lack) {
      Toast.show(change.lack);
      return;
    }
    const message = change.confirmMsg();
    const confirmBtnTxt = t('confirmChange');
    // Declining returns before anything is sent, so the entered value stays in place for another
    // try.
    if (!(await asyncConfirmAlert({ message, confirmBtnTxt, showCancelBtn: true }))) return;
    try {
      // The options store gets the form together with the operation to send it by. If this throws,
      // the steps below are skipped and the page stays open with its value.
      await withLoading(() => store.run(change.form, GoodsPropsAdjustApi.updateBatchPropByWhere));
      trackBatch('props', { props: change.propName });
      // Called without a property it drops the current one, as the reselect cell does. It comes
      // before going back because useUnsavedWork asks this store for changes, and after
      // trackBatch, which still needs the property's name.
      change.choose();
      navigation.goBack();
      tellStarted('adjustmentTaskStartTip', store.option.records);
    } catch (error) {
      showError(error);
    }
  }

  // K1001 and K1008 give the first code with the number 2. With no goods chosen the length is 0,
  // so `||` falls through to `allNum`, and the second title is used without a code.
  const [first, ...others] = spus;
  const many = t('waitChangeGoodsXXXTip', {
    waitChangeTitle: first?.code ?? '',
    waitChangeDetail: t(first ? 'eligibleTitle1' : 'eligibleTitle2'),
    waitChangeLength: spus.length || allNum,
  });
  // A single goods is shown by its code alone, without the sentence that counts.
  const goods = first && !others.length ? first.code : many;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('adjustmentGoodsProps')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <FormEditorCell title={t('waitChangeGoods')} value={goods} readOnly />
          {current ? (
            <>
              <FormEditorCell
                title={t('waitChangeGoodsProps')}
                value={t(current.title) + bracketed(t('clickToReselect'))}
                onPress={() => change.choose()}
              />
              <Text style={styles.caption}>{t('adjustTo')}</Text>
              <Value change={change} navigation={navigation} />
            </>
          ) : (
            <>
              <Text style={styles.caption}>{t('pleaseSelNeedChangeGoodsProps')}</Text>
              {allowProperty.map((property) => (
                <FormEditorCell
                  key={property.key}
                  title={t(property.title)}
                  onPress={() => change.choose(property)}
                />
              ))}
            </>
          )}
        </FormScroll>
        {current ? <FormFooter text={t('save')} onClick={save} /> : null}
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

interface ValueProps {
  change: BatchPropertyStore;
  navigation: ScreenProps['navigation'];
}

/** The field or the choice of the property that is being changed. */
const Value = observer(function Value({ change, navigation }: ValueProps) {
  // The order of the cases matters: the warning has two bounds and `special` a yes or no, so both
  // are handled before the general split into typed and chosen values.
  const { currentProperty: current, chosen, entered } = change;
  if (!current) return null;
  if (change.isWarning) return <WarningBounds change={change} />;
  // The keys are strings because the answer is kept in `entered`, the same member that holds typed
  // text.
  if (current.key === 'special') {
    return (
      <FormRadioCell
        title={t(current.title)}
        options={[
          { key: '1', title: t('yes') },
          { key: '0', title: t('no') },
        ]}
        selectedItem={entered}
        onValueChanged={(key) => change.enter(key)}
      />
    );
  }
  // Values that are typed and not picked from a list. A discount has its own cell, may have
  // decimals and is checked by partFault; the others take whole numbers, and their check returns
  // nothing.
  if (!current.isChosen) {
    const isDiscount = current.key === 'discount';
    const Cell = isDiscount ? DiscountCell : FormEditorCell;
    return (
      <Cell
        type="num"
        title={t(current.title)}
        placeholder={t('pleaseInput')}
        onlyInteger={!isDiscount}
        valSubfix={t('dayUnit')}
        value={entered}
        onValueChangeCheck={(text) => (isDiscount ? partFault(text) : undefined)}
        onValueChange={(text) => change.enter(text)}
      />
    );
  }
  const title = t(current.title);
  // Suppliers are picked on the customer page and all other properties on the general one. Both
  // handlers turn the result into a name and a `codeValue`, so the store needn't know which page
  // it came from.
  const choose = () =>
    current.key === 'suppId'
      ? navigation.navigate('CustomerSelection', {
          type: 'provider',
          // When no item comes back, `item &&` passes undefined on, which clears the choice, and
          // the cell shows its placeholder again.
          itemSelectedHandler: (item?: CustomerItem) =>
            change.setChosen(item && { name: item.name, codeValue: item.id }),
        })
      : navigation.navigate('GoodsPropertyChooseScreen', {
          key: current.key,
          title,
          // This page reports nothing chosen as null, which is turned into undefined to match the
          // supplier's handler.
          itemSelectedHandler: (entry: PropsEntry | null) =>
            change.setChosen(
              entry ? { name: entry.codeName, codeValue: entry.codeValue } : undefined,
            ),
        });
  return (
    <FormEditorCell
      title={t(current.title)}
      placeholder={t('notSet')}
      value={chosen?.name}
      onPress={choose}
    />
  );
});

/**
 * Each bound has a field and a switch that clears it. While the switch is on the field is hidden,
 * so a bound can't be typed and cleared at the same time. The two bounds are independent: one may
 * be cleared while the other gets a number.
 */
const WarningBounds = observer(function WarningBounds({ change }: { change: BatchPropertyStore }) {
  // `as const` keeps the names as literal types, so `change[bound]` and `change[clear]` are
  // checked against the store's members.
  const bounds = [
    { bound: 'invWarnMin', clear: 'invWarnClearMin', title: 'invWarnLower' },
    { bound: 'invWarnMax', clear: 'invWarnClearMax', title: 'invWarnUpper' },
  ] as const;
  return bounds.map(({ bound, clear, title }) => (
    <View key={bound}>
      {change[clear] ? null : (
        <FormEditorCell
          type="num"
          isQuantity
          title={t(title)}
          placeholder={t('pleaseInput')}
          value={change[bound]}
          onValueChangeCheck={(text) => change.checkBound(bound, text)}
          onValueChange={(text) => change.setBound(bound, text)}
        />
      )}
      <FormSwitchCell
        title={t('clearBound', { name: t(title) })}
        value={change[clear]}
        onValueChange={(isCleared: boolean) => change.setClear(clear, isCleared)}
      />
    </View>
  ));
});

/**
 * Only the captions are styled here; the cells and the footer bring their own looks.
 */
function getStyles(theme: Theme) {
  return StyleSheet.create({
    caption: { ...texts(theme).note, paddingHorizontal: 16, paddingTop: 16, paddingBottom: 8 },
  });
}
