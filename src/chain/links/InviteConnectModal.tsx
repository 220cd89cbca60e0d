/*
 * Puts an upstream's invitation before the owner and carries out what he decides. It opens in two
 * ways: for an invitation that the server holds, answered by its id, or with `isShopConnect` for a
 * scanned code or link, where only an acceptance goes to the server. Whichever way he leaves, the
 * popup closes first and the next step follows: a successful acceptance opens the success popup, a
 * refusal or a delay emits INVITATION_ANSWERED. A ref shared by both ways of leaving lets just one
 * of them run.
 */
import { observer } from 'mobx-react-lite';
import { useContext, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { StatusTag } from '../../components/list/StatusTag';
import { BackPress } from '../../components/popup/BackPress';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import type { ConnectIds, InviteConnectStore } from './InviteConnectStore';
import { InviteConnectSuccessModal } from './InviteConnectSuccessModal';

interface Props {
  /**
   * For a code this store has been through the `preCheck` request already, so its name and type
   * come from the server's answer.
   */
  store: InviteConnectStore;
  /** The owner asked for it himself, by a code or a link. */
  isShopConnect?: boolean;
  /**
   * Read only when `isShopConnect` is set. Left out, it becomes an empty object and each id is
   * undefined.
   */
  shopConnectParam?: ConnectIds;
}

/**
 * The text key serves as the React key of its row too, so it must stay unique in this list.
 */
const BENEFITS: [IconName, TextKey][] = [
  ['kuaijiegongneng-liansuopuhuo', 'connectBringsStorage'],
  ['kuaijiegongneng-liansuoyaohuo', 'connectBringsAsking'],
  ['shangyoukucunkuaicha', 'connectBringsStock'],
];

/**
 * Only emits: what is shown next is up to whoever listens.
 */
const lookForNext = () => EventBus.emit(EventTypes.INVITATION_ANSWERED);

/**
 * Call it only after a successful request, because `connection` holds the answer by then. For
 * 'chain' the owner goes on to choose shops and no event is emitted here. With another type,
 * undefined included, he goes to the supplier's page and the event follows.
 */
function tellConnected({ name, type, connection: { chainUniCode } }: InviteConnectStore) {
  const isChain = type === 'chain';
  InviteConnectSuccessModal.show({
    // A head office supplies nobody before the owner has said which shops join.
    title: t(isChain ? 'mayJoinChain' : 'connectSucceeded', { name }),
    note: t(isChain ? 'connectedChainNote' : 'connectedLinkNote'),
    action: t(isChain ? 'chooseShop' : 'whichSupplierIsHe'),
    outerClose() {
      if (isChain) {
        const params = { chainUniCode, chainName: name };
        navigationRef.navigate('ConnectHeadquartersShopScreen', params);
        return;
      }
      // He may be one of the shop's suppliers already: what he sends is booked with that one.
      navigationRef.navigate('WrUpstreamDetailScreen', { chainUniCode, chainOrgName: name });
      lookForNext();
    },
  });
}

const Content = observer(function InviteConnectContent(props: Props) {
  const { store, isShopConnect, shopConnectParam = {} } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  // The state disables the buttons, but only from the next render on. The ref below changes at
  // once and so stops a second tap that comes before it. Neither is set back, since each path ends
  // by closing the popup.
  const [isDisabled, setIsDisabled] = useState(false);
  const isDeciding = useRef(false);

  // Resolves to a boolean in all three cases. The store catches a failed answer, shows it and
  // returns false, so no error of that kind has to be handled here.
  function request(isAccepted: boolean) {
    if (!isAccepted) return store.rejectRequest();
    if (!isShopConnect) return store.resolveRequest();
    const { chainUniCode, chainUnitId, chainOrgId, upUnitId, upUniCode } = shopConnectParam;
    // The ids are picked one by one, so other keys that the object carries at run time aren't
    // sent. Without `preCheck` the store connects in earnest and refreshes the upstreams too.
    return store.connectRequest({ chainUniCode, chainUnitId, chainOrgId, upUnitId, upUniCode });
  }

  async function decide(isAccepted: boolean) {
    if (isDeciding.current) return;
    isDeciding.current = true;
    setIsDisabled(true);
    // Nobody waits for an answer to a code.
    const isSent = isAccepted || !isShopConnect;
    // A refused code gives isSent = false, so no request is made and isDone is false as well. A
    // refused invitation gives isSent = true, and isDone then tells whether the server took the
    // answer.
    const isDone = isSent && (await withLoading(() => request(isAccepted)));
    // Closed before the success popup or the event, so that what comes next doesn't meet this
    // popup still open.
    await popup.close();
    // Happens after a failed answer too. Unlike putOffInvitation it doesn't remember the id, so a
    // later fetch may bring the same invitation again.
    if (!isShopConnect) stores.wrCommonStore?.reset();
    // A request that failed reaches neither branch: its error has been shown, and nothing is
    // announced.
    if (isDone && isAccepted) tellConnected(store);
    else if (isDone || !isSent) lookForNext();
  }

  // Serves the back key and the close icon. It does nothing once an answer is under way, because
  // it checks the same ref as decide. The id is remembered so that fetchInvitation leaves it out;
  // a code has no such invitation, so that step is skipped.
  async function putOff() {
    if (isDeciding.current) return;
    isDeciding.current = true;
    await popup.close();
    if (!isShopConnect) stores.wrCommonStore?.putOffInvitation(store.invitation.id);
    lookForNext();
  }

  const { name, type } = store;
  const shop = stores.commonStore.shopDetail?.name ?? '';
  return (
    <View style={styles.box}>
      <BackPress onBack={putOff} />
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          {t('connectInvitation')}
        </Text>
        {type ? (
          <StatusTag
            text={t(type === 'chain' ? 'fromHeadOffice' : 'fromWholesaler')}
            status="orange"
          />
        ) : null}
        <View style={styles.space} />
        <Touchable role="button" aria-label={t('close')} hitSlop={12} onPress={putOff}>
          <IconFont name="ic_close" size={18} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      </View>
      <Text style={styles.question}>
        {t(isShopConnect ? 'connectWithQuestion' : 'invitedBy', { name })}
      </Text>
      <View style={styles.panel}>
        {BENEFITS.map(([icon, text]) => (
          <View key={text} style={styles.benefit}>
            <IconFont name={icon} size={18} color={colors.qk_primaryColor} />
            <Text style={styles.benefitText}>{t(text)}</Text>
          </View>
        ))}
      </View>
      <Text style={styles.tip}>
        {type === 'chain' ? t('connectChainTip') : t('connectShopTip', { shop })}
      </Text>
      <View style={styles.foot}>
        <DebouncedTouchable
          accessibilityRole="button"
          style={styles.button}
          disabled={isDisabled}
          onPress={() => decide(false)}
        >
          <Text style={styles.refuse}>{t('refuseConnect')}</Text>
        </DebouncedTouchable>
        <View style={styles.divider} />
        <DebouncedTouchable
          accessibilityRole="button"
          style={styles.button}
          disabled={isDisabled}
          onPress={() => decide(true)}
        >
          <Text style={styles.accept}>{t('acceptConnect')}</Text>
        </DebouncedTouchable>
      </View>
    </View>
  );
});

/** Asks the owner whether a wholesaler or a head office may supply him. */
export const InviteConnectModal = {
  // The mask doesn't close it, so the owner leaves through decide or putOff, and their follow-up
  // steps aren't passed over.
  show: (props: Props) =>
    PopupHost.show(<Content {...props} />, { unique: true, maskClosable: false }),
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Holds the colour alone; the foot and the divider each add a hairline on the one side they
  // need.
  const line = { borderColor: colors.qk_popBorderColor };
  return StyleSheet.create({
    box: {
      width: 310,
      maxWidth: '100%',
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      padding: 16,
      paddingBottom: 8,
    },
    title: { ...text.heading, flexShrink: 1 },
    space: { flex: 1 },
    question: { ...text.value, paddingHorizontal: 16 },
    panel: {
      gap: 12,
      margin: 16,
      padding: 14,
      borderRadius: 8,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    benefit: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    benefitText: { ...text.body, flex: 1 },
    tip: { ...text.note, paddingHorizontal: 16, paddingBottom: 16 },
    foot: { ...line, height: 50, flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 8 },
    divider: { ...line, borderLeftWidth: StyleSheet.hairlineWidth },
    refuse: { ...text.name, textAlign: 'center', color: colors.qk_secondaryInfoColor },
    accept: { ...text.name, textAlign: 'center', fontWeight: '500', color: colors.qk_primaryColor },
  });
}
