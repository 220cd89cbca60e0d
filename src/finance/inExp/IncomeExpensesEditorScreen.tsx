import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { useReading } from '../../components/list/useReading';
import { isDateMeant } from '../../components/popup/isDateMeant';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { IncomeEditStore } from './IncomeEditStore';
import { IncomeExpensesEditStore } from './IncomeExpensesEditStore';
import { InExpFragment } from './InExpFragment';
import { inExpTypeOf } from './InExpType';
import { KindPages } from './KindPages';

interface Params {
  /** A saved bill is shown. */
  id?: number;
  /** 1 income, 2 expense. */
  inExpType?: number;
  /** Is told the day on which a new one stands. */
  onSaved?: (date: string) => void;
}

/** Writes an income or an expense, or shows one that was saved. */
export function IncomeExpensesEditorScreen({ navigation, route }: ScreenProps<Params | undefined>) {
  const { id, inExpType = 1 } = route.params ?? {};
  return id ? (
    <SavedInExp key={id} id={id} inExpType={inExpType} navigation={navigation} />
  ) : (
    <NewInExp navigation={navigation} route={route} />
  );
}

const NewInExp = observer(function NewInExp(props: ScreenProps<Params | undefined>) {
  const { navigation, route } = props;
  const [store] = useState(() => new IncomeExpensesEditStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.page.hasChanges });
  const isSaving = useRef(false);
  useEffect(() => {
    store.checkFormer().catch(showError);
    return () => store.dispose();
  }, [store]);

  async function save() {
    if (isSaving.current) return;
    const { refusal, pictures } = store.page;
    if (refusal) return Toast.show(t(refusal));
    if (!pictures.ensureGoodsImageUploadReady()) return;
    isSaving.current = true;
    try {
      const { page } = store;
      const renewDate = () => page.change({ date: DateUtl.currentDate() });
      if (!(await isDateMeant(store, page.date, renewDate))) return;
      const { date } = page;
      await withLoading(() => store.save());
      Toast.success(t('saveSuccess'));
      route.params?.onSaved?.(date);
      if (navigation.isFocused()) navigation.goBack();
    } catch (error) {
      showError(error);
    } finally {
      isSaving.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('inExpAdd')}
        navigationRightItem={t('save')}
        onRightClickHandler={save}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
        shouldCheckKeyboardFocus
      />
      <DuoContentSafeAreaView>
        <KindPages
          inExpType={store.inExpType}
          onChange={(type) => store.dealInExpType(type)}
          renderPage={(type) => (
            <IncomeExpensesEditorPage store={store} type={type} navigation={navigation} />
          )}
        />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface PageProps extends Pick<ScreenProps, 'navigation'> {
  store: IncomeExpensesEditStore;
  type: IncomeExpensesEditStore['inExpType'];
}

const IncomeExpensesEditorPage = observer(function IncomeExpensesEditorPage({
  store,
  type,
  navigation,
}: PageProps) {
  return <InExpFragment store={store.pages[type]} navigation={navigation} />;
});

interface SavedProps extends Pick<ScreenProps, 'navigation'> {
  id: number;
  inExpType: number;
}

const SavedInExp = observer(function SavedInExp({ id, inExpType, navigation }: SavedProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new IncomeEditStore(inExpTypeOf(inExpType)));

  const { unread } = useReading(() => store.load(id));

  // On a wide screen it may be voided in the list beside it.
  useEffect(() => {
    const renew = () => store.load(id).catch(() => undefined);
    return EventBus.on(EventTypes.SYNC_IN_EXP, renew);
  }, [store, id]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('inExpDetail')} />
      <DuoContentSafeAreaView>
        {store.isVoided ? <Text style={styles.voided}>{t('billCancelled')}</Text> : null}
        {unread ??
          (store.enableEdit ? null : <InExpFragment store={store} navigation={navigation} />)}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    voided: {
      ...texts(theme).name,
      marginTop: 12,
      textAlign: 'center',
      color: colors.qk_redColor,
    },
  });
}
