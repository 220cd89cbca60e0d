import { StackActions } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { FormFooter } from '../../components/form/FormFooter';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { Tick } from '../../components/icons/Tick';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckPlanDetailStore, detailOf } from './CheckPlanDetailStore';
import { CheckPlanEditorStore, type ScopeKind, scopeLists } from './CheckPlanEditorStore';
import { type CheckPlan, CheckPlanOptions, type CheckType, checkTypeName } from './checkPlans';

function goesOnWith({ billNo, proDate, vxCaption }: CheckPlan) {
  const plan = [billNo, vxCaption?.createdBy, DateUtl.dateText(proDate)]
    .filter(Boolean)
    .join(' · ');
  return asyncConfirmAlert({
    message: t('openPlanTakesIn', { plan }),
    confirmBtnTxt: t('continue'),
    cancelBtnTxt: t('addCheckPlan'),
    showCancelBtn: true,
  });
}

/** Makes a plan: which goods are to be counted. */
export const CheckPlanEditor = observer(function CheckPlanEditor({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CheckPlanEditorStore());
  const { checkType, kinds, chosen } = store;

  async function confirm() {
    if (store.isEmptyForm) {
      AppAlert.alert(t('setAllCheckType'));
      return;
    }
    const show = (plan: CheckPlanDetailStore) =>
      navigation.isFocused() &&
      navigation.dispatch(StackActions.replace('CheckPlanDetailScreen', { store: plan }));
    try {
      const open = await withLoading(() => store.findOpen());
      if (open && (await goesOnWith(open))) return show(detailOf(open));
      const { val, billNo } = await withLoading(() => store.save());
      Toast.success(t('saveSuccess'));
      show(new CheckPlanDetailStore(val, { billNo, date: DateUtl.dateStr() }));
    } catch (error) {
      showError(error);
    }
  }

  const choose = (type: ScopeKind) =>
    navigation.navigate('CheckPlanCategorySelectionScreen', {
      type,
      chosen: new Map(chosen[type]),
      itemSelectedHandler: (entries: Map<string, string>) => store.choose(type, entries),
    });

  const isPartial = checkType === CheckPlanOptions.byDressCode;
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('addCheckPlan')} />
      <DuoContentSafeAreaView>
        <KeyboardAwareScrollView bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}>
          <Text style={styles.title}>{t('checkScope')}</Text>
          <View style={styles.group}>
            {store.types.map((type) => (
              <TypeRow key={type} store={store} type={type} />
            ))}
          </View>
          {kinds.length ? (
            <View style={styles.group}>
              {kinds.map((kind) => (
                <FormEditorBaseCell1
                  key={kind}
                  title={t(scopeLists[kind].title)}
                  value={listed([...chosen[kind].values()])}
                  placeholder={t('pleaseSelect')}
                  itemStyle={styles.cell}
                  showSeparator
                  onPress={() => choose(kind)}
                />
              ))}
            </View>
          ) : null}
          {checkType === undefined ? null : (
            <Text style={styles.hint}>{t(isPartial ? 'partialCheckHint' : 'scopeCheckHint')}</Text>
          )}
        </KeyboardAwareScrollView>
        <FormFooter text={t('confirm')} onPress={confirm} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  store: CheckPlanEditorStore;
  type: CheckType;
}

const TypeRow = observer(function TypeRow({ store, type }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isChosen = store.checkType === type;
  return (
    <TouchableOpacity
      style={styles.type}
      accessibilityRole="radio"
      aria-checked={isChosen}
      onPress={() => store.onCheckModelChanged(type)}
    >
      <Text style={styles.name}>{t(checkTypeName(type))}</Text>
      <Tick isOn={isChosen} />
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    title: { ...text.note, paddingHorizontal: 16, paddingVertical: 10 },
    group: { marginBottom: 12, backgroundColor: colors.qk_secondaryBackgroundColor },
    type: {
      minHeight: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    name: { ...text.name, flex: 1 },
    cell: { paddingLeft: 16, paddingRight: 16 },
    hint: { ...text.note, paddingHorizontal: 16 },
  });
}
