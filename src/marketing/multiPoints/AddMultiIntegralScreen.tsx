import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { DatePicker } from '../../components/picker/DatePicker';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { isChineseLocale, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { entryFault, USUAL_MULTIPLE } from './activityRules';
import type { FormRow, IntegralDetails, MultiIntegralStore } from './MultiIntegralStore';

interface Params {
  store: MultiIntegralStore;
  type?: 'edit';
  /** What the activity has already. */
  known?: IntegralDetails;
}

interface RowProps {
  store: MultiIntegralStore;
  row: FormRow;
}

/** Adds a multiple-points activity or changes one. */
export const AddMultiIntegralScreen = observer(function AddMultiIntegralScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { store, type, known } = route.params;
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  // Not before the page opens: another one beside the list may still hold what was typed.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useLayoutEffect(() => store.resetIntegralDetails(known), [store]);
  useEffect(() => store.watchPeriod(), [store]);

  async function save() {
    const fault = store.findFault();
    if (fault) {
      Toast.show(t(fault));
      return;
    }
    const right = Features.manyIntegral[type === 'edit' ? 'edit' : 'add'];
    if (!PermissionSvc.hasPermissionAndShowMessage(right, t('hasNoPermission'))) return;
    try {
      await withLoading(() => store.save(), t('isSaving'));
      navigation.goBack();
      EventBus.emit(EventTypes.ADD_MULTI_POINTS);
    } catch (error) {
      showError(error);
    }
  }

  const title = [t(type === 'edit' ? 'edit' : 'add'), t('multiIntegral')];
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title.join(isChineseLocale() ? '' : ' ')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          {store.content.map((rows) => (
            <View key={rows[0].key} style={styles.group}>
              {rows.map((row) =>
                row.key === 'startDate' || row.key === 'endDate' ? (
                  <DateRow key={row.key} store={store} row={row} />
                ) : (
                  <TextRow key={row.key} store={store} row={row} />
                ),
              )}
            </View>
          ))}
        </FormScroll>
        <FormFooter text={t('save')} onClick={save} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

export default AddMultiIntegralScreen;

const TextRow = observer(function TextRow({ store, row }: RowProps) {
  const key = row.key as 'actName' | 'ruleValue';
  const value = store.integralDetails[key] ?? '';

  function take(text: string) {
    if (text) store.removeWrong(key);
    if (text === value) return;
    if (key === 'ruleValue' && Number(text) > USUAL_MULTIPLE) Toast.show(t('scoreMultipleTip'));
    store.updateMultiPointsDetails({ [key]: text });
  }

  return (
    <FormEditorCell
      title={row.title}
      placeholder={row.placeholder}
      value={value}
      type={key === 'ruleValue' ? 'num' : undefined}
      isWrong={store.wrongFields.includes(key)}
      showSeparator
      clearShouldCheckVal
      onValueChangeCheck={(text) => {
        const fault = entryFault(key, text);
        if (!fault) return;
        // The old value returns, and isn't saved before somebody has looked at it.
        store.addWrongKey(key);
        return { errorMessage: t(fault), echoValue: value };
      }}
      onValueChange={take}
    />
  );
});

const DateRow = observer(function DateRow({ store, row }: RowProps) {
  const { key, title, placeholder } = row;
  const { startDate, endDate } = store.integralDetails;
  const isStart = key === 'startDate';
  const today = dayjs(shopNow()).startOf('day');
  const start = startDate ? dayjs(startDate) : today;
  // The end of an activity that is over leaves no day to start on.
  const last = endDate && !dayjs(endDate).isBefore(today) ? dayjs(endDate).toDate() : undefined;

  function choose(date: Date) {
    const time = isStart ? '00:00:00' : '23:59:59';
    store.removeWrong(key);
    store.updateMultiPointsDetails({ [key]: `${DateUtl.dateStr(date)} ${time}` });
  }

  return (
    <DatePicker
      title={title}
      value={start.toDate()}
      minDate={(isStart ? today : start).toDate()}
      maxDate={isStart ? last : undefined}
      onOk={choose}
    >
      <FormEditorCell
        type="dateTime"
        title={title}
        placeholder={placeholder}
        value={store.integralDetails[key]}
        isWrong={store.wrongFields.includes(key)}
        showSeparator
      />
    </DatePicker>
  );
});

const styles = StyleSheet.create({
  group: { marginBottom: 10 },
});
