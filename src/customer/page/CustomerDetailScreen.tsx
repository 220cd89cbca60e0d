/*
 * Shows one customer or supplier as a form to read, enter or change. The outer component settles
 * kind and mode from the route's params and gets a page config, at once for a new party, after
 * reading the record for an existing one. The inner component draws the rows of that config and
 * hands typing, saving and joining back to it. While it is mounted, change events and the money
 * the config follows keep the record fresh. Saving and joining end in the same step, which goes
 * back and then calls the opener's handlers.
 */
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Fragment, useEffect, useRef, useState } from 'react';
import { DeviceEventEmitter } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormScroll } from '../../components/form/FormScroll';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { contacts } from '../../platform/contacts';
import type { ContactItem } from '../../staff/contacts/contactSections';
import { getContactsPermissions } from '../../staff/contacts/getContactsPermissions';
import { CustomerApiSvc, type Party } from '../CustomerApiSvc';
import type { CustomerItem } from '../CustomerItem';
import { DepositsOf } from '../file/DepositsOf';
import { AskedCodes } from '../memberCard/AskedCodes';
import { PartyChangeEvents } from '../PartyChangeEvents';
import { PartyPageMode } from '../PartyPageMode';
import { RechargeLaterCell } from '../RechargeLaterCell';
import { TargetType } from '../TargetType';
import type { ConfigItem, UniqueState } from './ConfigItem';
import { CustomerPageConfig } from './CustomerPageConfig';
import { choose } from './choosers';
import { formatPhone } from './formatters';
import { PartyLinks } from './PartyLinks';
import { PartyRow } from './PartyRow';
import { PayButtons } from './PayButtons';
import { SupplierPageConfig } from './SupplierPageConfig';

interface PartyPageParams {
  dwxxId?: number;
  /** The same, from pages that know customers only. */
  custId?: number;
  /**
   * Serves as the default of disabledEdit: either name closes the page, and disabledEdit wins
   * where both are given.
   */
  disableEdit?: boolean;
  targetType?: TargetType;
  /**
   * Left out, an id opens the page for reading and no id opens it for entering somebody new.
   */
  dwxxSubType?: PartyPageMode;
  /** Only to read. */
  disabledEdit?: boolean;
  /** Gets the party who was added, or joined from another shop. */
  addCompletedHandler?: (item: CustomerItem) => void;
  /**
   * Called after a save or a join, before addCompletedHandler, and handed on to the page for
   * editing.
   */
  onSaveCb?: () => void;
  hideNavBar?: boolean;
  /** By what a new one was searched for. */
  sought?: string;
}

/**
 * Reads a single party through the list call, filtered by id and limited to one row. No row is an
 * error with a text for the user, so callers can rely on getting a record.
 */
async function loadParty(type: TargetType, id: number): Promise<Party> {
  const isSupplier = type === TargetType.supplier;
  const load = isSupplier ? CustomerApiSvc.fetchSupplierList : CustomerApiSvc.fetchCustomerList;
  const page = { wrapper: true, pageSize: 1, pageNo: 1, includeBalance: true };
  const { data } = await load({ ...page, jsonParam: { id } });
  const [party] = data.rows ?? [];
  if (!party) throw new Error(t(isSupplier ? 'supplierNotFound' : 'noCusInfoInCurrentShop'));
  return party;
}

const pageFor = (type: TargetType, subType: PartyPageMode, party?: Party) =>
  type === TargetType.supplier
    ? new SupplierPageConfig(subType, party)
    : new CustomerPageConfig(subType, party);

/** The form of a customer or supplier, to read, change or enter one. Suppliers have no other page. */
export const CustomerDetailScreen = observer(function CustomerDetailScreen(
  props: ScreenProps<PartyPageParams | undefined>,
) {
  // The defaults step in for undefined only: custId counts when dwxxId is not given.
  const { custId, dwxxId = custId, targetType = TargetType.customer } = props.route.params ?? {};
  const subType =
    props.route.params?.dwxxSubType ?? (dwxxId ? PartyPageMode.detail : PartyPageMode.add);
  // Made once and kept in state, since a config made at each render would lose what was typed. In
  // the other modes it stays undefined, and the reading below provides the page.
  const [newParty] = useState(() => {
    if (subType !== PartyPageMode.add) return undefined;
    const opened = pageFor(targetType, subType);
    opened.beginWith(props.route.params?.sought);
    return opened;
  });
  // Beside the list another one may be opened before this one is there.
  const { answer: page = newParty, unread } = useReading(
    async () => {
      // Somebody new has no record to read; with no answer here, page falls back to newParty.
      if (!dwxxId || subType === PartyPageMode.add) return;
      return pageFor(targetType, subType, await loadParty(targetType, dwxxId));
    },
    { subject: [targetType, subType, dwxxId].join() },
  );

  if (page) return <PartyPage {...props} page={page} targetType={targetType} />;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(targetType === TargetType.supplier ? 'provider' : 'customer')}
      />
      {unread}
    </Page>
  );
});

interface PageProps extends ScreenProps<PartyPageParams | undefined> {
  page: CustomerPageConfig | SupplierPageConfig;
  targetType: TargetType;
}

const PartyPage = observer(function PartyPage({ navigation, route, page, targetType }: PageProps) {
  const { disableEdit, disabledEdit = disableEdit, ...params } = route.params ?? {};
  const { addCompletedHandler, onSaveCb, hideNavBar } = params;
  // Gives the handler for the header's back button. Only the form of a new party hands over a
  // draft.
  const leave = useUnsavedWork({
    navigation,
    route,
    // A function, so the changes are looked up when somebody leaves and not when the page was
    // drawn.
    hasChanges: () => page.hasChanges,
    draft: page.isNew ? page.draft : undefined,
  });
  // A ref changes at once, whereas state would wait for the next render and let a quick second tap
  // through.
  const isSaving = useRef(false);
  const isSupplier = targetType === TargetType.supplier;
  // Decides only whether a page for reading offers to edit. A page opened in edit mode shows the
  // save button without asking for this right.
  const mayEdit = PermissionSvc.hasPermission(
    isSupplier ? Features.provider.update : Features.customer.add,
  );

  useEffect(() => {
    const { customerDidChanged, supplierDidChanged } = PartyChangeEvents;
    // Ids are compared as text, so 12 and "12" are the same party. A page without a record has no
    // id and thus follows no party that has one.
    const isOwn = (party?: Party) => party && String(party.id) === String(page.model?.id);
    const follow = (party?: Party) => isOwn(party) && page.setModel(party);
    const changed = isSupplier ? supplierDidChanged : customerDidChanged;
    const events = DeviceEventEmitter.addListener(changed, follow);
    const stop = page.followMoney();
    // Runs when the page closes, and also when another config takes its place, so the old one
    // stops listening before the new one starts.
    return () => {
      page.stopObserver();
      events.remove();
      stop();
    };
  }, [page, isSupplier]);

  // Going back comes first, so a handler that navigates itself starts from the page below and
  // isn't undone by goBack.
  function finish(party: CustomerItem) {
    navigation.goBack();
    onSaveCb?.();
    addCompletedHandler?.(party);
  }

  // A failure is shown and the page stays open with what was typed; only a party who was really
  // joined reaches finish.
  async function join(id: number) {
    try {
      finish(await withLoading(() => page.join(id)));
    } catch (error) {
      showError(error as Error);
    }
  }

  const offerToJoin = ({ msg, joinId, isStopped }: UniqueState) =>
    AppAlert.alert(t('hint'), msg, [
      { text: t('cancel') },
      {
        text: t(isStopped ? 'startUse' : 'syncToCurrentShop'),
        // Starting somebody again and taking him over from another shop are the same call; only
        // the wording of the button differs.
        onPress: () => join(Number(joinId)),
      },
    ]);

  // Whoever types the number of somebody from another shop, or who was stopped, needn't fill in the rest.
  const offer = useRef(offerToJoin);
  // The reaction is set up once for each config, but the function closes over the navigation and
  // handlers of a render. Through the ref it calls the latest one.
  offer.current = offerToJoin;
  useEffect(
    () =>
      reaction(
        () => page.joinable,
        (other) => other && offer.current(other),
      ),
    [page],
  );

  async function save() {
    if (isSaving.current) return;
    // Somebody who can be joined is offered again instead of being saved a second time. This
    // stands before the lock is set, so cancelling the question leaves the save button working.
    if (page.joinable) return offerToJoin(page.joinable);
    isSaving.current = true;
    try {
      const saved = await withLoading(() => page.save());
      track(isSupplier ? 'UA_PROVIDER' : 'UA_CUSTOMER', { step: page.isNew ? '新增' : '修改' });
      Toast.show(t('saveSuccess'));
      finish(saved);
      if (page.isNew && !isSupplier) NewbieTaskManager.shared().report('createCustomerSave');
    } catch (error) {
      // The page stays open after a failure, and the lock is released below, so the user can
      // correct the entry and save again.
      showError(error as Error);
    } finally {
      isSaving.current = false;
    }
  }

  // push puts a second screen of this name on top, where navigate could reuse the one that is
  // open. After saving, the page for reading is there again and follows the change event.
  const edit = () =>
    navigation.push('CustomerDetailScreen', {
      dwxxId: page.model?.id,
      targetType,
      dwxxSubType: PartyPageMode.edit,
      onSaveCb,
    });

  // Only the first of the chosen contacts counts. A number that formatPhone refuses becomes an
  // empty text, so the row doesn't keep the number of a contact chosen before.
  function takeContact([{ title, phone }]: ContactItem[]) {
    page.getItemForKey(isSupplier ? 'name' : 'userName')?.set(title);
    const number = formatPhone(phone);
    const text = 'message' in number ? '' : number.value;
    const row = page.getItemForKey(isSupplier ? 'telephone' : 'mobile');
    // The number goes through the page like typed text, while the name is set on its row directly.
    if (row) page.type(row, text);
  }

  // Without the permission nothing opens. Otherwise the address book page gets takeContact to hand
  // its choice back.
  async function importContact() {
    if (!(await getContactsPermissions())) return;
    navigation.navigate('StaffFromAddressScreen', { result: takeContact });
  }

  // Three rows need more than a chooser. The "more" row itself is handed to its page, so what is
  // changed there lands in this config and goes out with its save.
  function press(item: ConfigItem) {
    if (item.key === 'more') {
      navigation.navigate('CustomerMoreScreen', { row: item, custId: page.model?.id });
    } else if (item.key === 'calcPriceConfig') {
      navigation.navigate('ProviderPriceRateEditScreen', { config: page });
    } else if (item.key === 'code' && page instanceof SupplierPageConfig) {
      withLoading(() => page.readCode()).catch(showError);
    } else choose(item);
  }

  // Three outcomes: save while the form can be edited, edit where the right is there and the
  // opener didn't forbid it, and otherwise no button.
  const rightItem = page.isEditable ? t('save') : mayEdit && !disabledEdit ? t('edit') : undefined;
  return (
    <Page>
      {hideNavBar && !isSupplier ? null : (
        <NavigationHeaderWithRoute
          navigationTitleItem={t(page.title)}
          navigationRightItem={rightItem}
          onRightClickHandler={page.isEditable ? save : edit}
          onLeftClickHandler={leave}
          enableBackToHome={page.isEditable ? 'ask' : 'always'}
        />
      )}
      <DuoContentSafeAreaView>
        <FormScroll>
          <SeparatorLine height={10} transparent />
          {page.items.map((item) => (
            <Fragment key={item.key}>
              {item.key === 'balance' && addCompletedHandler && !isSupplier && !item.value ? (
                <RechargeLaterCell />
              ) : (
                <PartyRow page={page} item={item} onChoose={press} />
              )}
              {item.key === 'ownBalance' && page.model ? (
                <Fragment key={page.model.id}>
                  <DepositsOf custId={page.model.id} />
                  <AskedCodes custId={page.model.id} />
                </Fragment>
              ) : null}
            </Fragment>
          ))}
          {page.isNew && contacts.isAvailable ? (
            <ListViewTextArrowCell title={t('addressBookImport')} tapHandler={importContact} />
          ) : null}
          {page.isEditable || !page.model ? null : (
            <PartyLinks
              // In the same pane another one has coupons and labels of his own.
              key={page.model.id}
              party={page.model}
              targetType={targetType}
              disabledEdit={disabledEdit}
              navigation={navigation}
            />
          )}
        </FormScroll>
        {page.isEditable || disabledEdit || !page.model ? null : (
          <PayButtons
            party={page.model}
            targetType={targetType}
            navigation={navigation}
            onPaid={() => loadInBackground(() => page.updateModel())}
          />
        )}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});
