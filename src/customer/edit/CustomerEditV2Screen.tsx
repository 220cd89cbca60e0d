import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormScroll } from '../../components/form/FormScroll';
import { HeaderStep } from '../../components/guide/newbie/HeaderStep';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Repetition } from '../CustomerApiSvc';
import type { CustomerItem } from '../CustomerItem';
import { RechargeLaterCell } from '../RechargeLaterCell';
import { CustomerEditRow } from './CustomerEditRow';
import { CustomerEditStore } from './CustomerEditStore';
import { CustomerPropertyRows } from './CustomerPropertyRows';
import { chooseField } from './chooseField';
import type { FormItem } from './editorItems';

interface Params {
  /** Unset for a new customer. */
  custId?: number;
  /** Gets the customer who was added, or taken over from another shop. */
  addCompletedHandler?: (customer: CustomerItem) => void;
  onSaveCb?: () => void;
  /** By what a new one was searched for. */
  sought?: string;
}

type Props = ScreenProps<Params | undefined>;

/** Adds a customer or changes one. In the same pane another one has a form of his own. */
export const CustomerEditV2Screen = (props: Props) => (
  <Editor key={props.route.params?.custId ?? 0} {...props} />
);

const Editor = observer(function Editor(props: Props) {
  const { navigation, route } = props;
  const { custId, addCompletedHandler, onSaveCb, sought } = route.params ?? {};
  const [store] = useState(() => {
    const opened = new CustomerEditStore(custId);
    if (!custId) opened.beginWith(sought);
    return opened;
  });
  const isSaving = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.hasChanges,
    draft: store.isNew ? store.draft : undefined,
  });

  const { unread } = useReading(() => store.loadCustDetails());
  useEffect(() => store.follow(), [store]);

  function finish(customer: CustomerItem) {
    navigation.goBack();
    onSaveCb?.();
    if (store.isNew) addCompletedHandler?.(customer);
  }

  /** Whoever typed the number of somebody from another shop, or who was stopped, needn't fill in the rest. */
  async function offerToJoin({ msg = '', custId: otherId, isStopped }: Repetition) {
    const title = t('reminder');
    const confirmBtnTxt = t(isStopped ? 'startUse' : 'syncToCurrentShop');
    await userAlert({ title, message: msg, confirmBtnTxt });
    finish(await withLoading(() => store.syncCustToCurrShop(Number(otherId))));
  }

  /** Whoever saves without the answer is asked for it again. */
  async function offerFound(search: Promise<Repetition | undefined>) {
    const found = await search.catch(() => undefined);
    try {
      if (found?.flag && found.allowJoin && store.isNew) await offerToJoin(found);
    } catch (error) {
      showError(error);
    }
  }

  function take(item: FormItem, text: string) {
    store.typeField(item, text);
    return offerFound(store.findRepetition(item, text));
  }

  // Who was looked for in vain may only have been stopped.
  const offer = useRef(offerFound);
  offer.current = offerFound;
  useEffect(() => {
    offer.current(store.findSought());
  }, [store]);

  async function save() {
    endEditing();
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      const { result, data } = await withLoading(() => store.check());
      if (!result && data) {
        if (data.allowJoin && store.isNew) await offerToJoin(data);
        else AppAlert.alert(t('reminder'), data.msg);
        return;
      }
      const customer = await withLoading(() => store.save());
      track('UA_CUSTOMER', { step: store.isNew ? '新增' : '修改' });
      Toast.success(t('saveSuccess'));
      finish(customer);
      if (store.isNew) NewbieTaskManager.shared().report('createCustomerSave');
    } catch (error) {
      showError(error);
    } finally {
      isSaving.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(store.isNew ? 'addCustomer' : 'editCustomer')}
        navigationRightItem={
          store.isReady ? (
            <HeaderStep
              text={t('save')}
              taskStepKey={store.hasChanges ? 'createCustomerSave' : undefined}
            />
          ) : undefined
        }
        onRightClickHandler={save}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      {store.isReady ? (
        <DuoContentSafeAreaView>
          <FormScroll>
            <SeparatorLine height={10} transparent />
            {store.dataSource.map((item) =>
              item.key === 'balance' && addCompletedHandler && !store.propsData.has('balance') ? (
                <RechargeLaterCell key={item.key} />
              ) : (
                <CustomerEditRow
                  key={item.key}
                  store={store}
                  item={item}
                  onChoose={(chosen) => chooseField(chosen, store, navigation)}
                  onType={take}
                />
              ),
            )}
            <CustomerPropertyRows store={store} />
            <SeparatorLine height={30} transparent />
          </FormScroll>
          <CustomKeyboardToolbar />
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
    </Page>
  );
});
