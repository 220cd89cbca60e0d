import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import type { BillSubType } from '../../bill/BillSubType';
import type { BillType } from '../../bill/BillType';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { useReading } from '../../components/list/useReading';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { captureSession } from '../../core/loading/captureSession';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import { refuseCode } from '../../devices/refuseCode';
import { useScannedCodes } from '../../devices/useScannedCodes';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DeliveryList } from './DeliveryList';
import type { DeliveryStore } from './DeliveryStore';
import { resumeDelivery } from './resumeDelivery';

type Words = Record<'title' | 'open' | 'now' | 'nothing' | 'confirm' | 'nothingCounted', TextKey>;

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  store: DeliveryStore;
  words: Words;
  /** How the payment knows the bill. */
  type: BillType;
  subtype?: BillSubType;
  /** Saves a bill that nobody pays here. */
  saveUnpaid?: () => Promise<unknown>;
  children?: ReactNode;
}

/** Counts what moves of an order: typed, stepped or scanned. */
export const DeliveryPage = observer(function DeliveryPage(props: Props) {
  const { navigation, route, store, words, type, subtype, saveUnpaid, children } = props;
  const isBusy = useRef(false);
  const hasSaved = useRef(false);
  const isOpen = useRef(true);
  const isResumed = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.delivery.counts.hasCounted && !store.isEmpty,
    keepsWork: true,
  });

  const { read, unread } = useReading(async () => {
    await store.openOrder();
    if (!isOpen.current) return;
    await resumeDelivery(store);
    isResumed.current = true;
    if (isOpen.current) store.startTimer();
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a page receives one order
  useEffect(() => {
    isOpen.current = true;
    const isSameSession = captureSession();
    const stopFocus = navigation.addListener('focus', () => {
      if (hasSaved.current && !store.delivery.order) read();
    });
    return () => {
      isOpen.current = false;
      store.stopTimer();
      // Who was logged out in the middle of it finds the counts again, and a lost answer is asked for. So
      // does who left before they were there.
      if (isResumed.current && isSameSession() && !store.sent) store.dropDraft();
      stopFocus();
    };
  }, [store]);

  // What is being paid doesn't change any more: then the page isn't in use.
  useScannedCodes(async (code) => {
    try {
      // What is being saved doesn't have this piece any more.
      if (isBusy.current) throw new Error(t('scanAfterSave'));
      Toast.show(await store.delivery.counts.addDeliverNumByBarCode(code));
    } catch (error) {
      refuseCode((error as Error).message);
    }
  });

  const openPayment = () =>
    navigation.navigate('BillPayingScreen', {
      store,
      type,
      subtype,
      owners: store.staffs.slice(),
      ...NavigationUtl.put(navigation),
    });

  async function confirm() {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      // What is being typed counts too.
      await endEditing();
      if (store.isEmpty) AppAlert.alert(t(words.nothingCounted));
      else {
        hasSaved.current = true;
        runInAction(() => {
          store.date = DateUtl.dateStr();
        });
        if (saveUnpaid) await saveUnpaid();
        else openPayment();
      }
    } finally {
      isBusy.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(words.title)}
        statusBarStyle="dark-content"
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <Page>
          {store.delivery.order && !unread ? (
            <DeliveryList
              counts={store.delivery.counts}
              openTitle={words.open}
              nowTitle={words.now}
              emptyText={t(words.nothing)}
            />
          ) : (
            unread
          )}
        </Page>
        {children}
        {!unread && (
          <TotalBottomView
            buttonTitle={t(words.confirm)}
            totalNum={store.totalNum}
            onPress={confirm}
          />
        )}
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});
