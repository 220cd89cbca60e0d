/*
 * Draws one scanner of the list from three things: its connection status, its `params`, which tell
 * who holds it, and the store, which knows whether it can be released or is in use elsewhere. The
 * cell changes nothing itself: connecting, removing and toggling are left to the callbacks. The
 * shop's privacy setting decides how the holder is shown and whether his number can be tapped. Two
 * steps of the newbie guide can be tied to the cell, and the conditions below keep them from both
 * pointing at it at once.
 */
import { setStringAsync } from 'expo-clipboard';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { Touchable } from '../../components/form/Touchable';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { phone } from '../../platform/phone';
import {
  type CloudDevice,
  CloudDeviceStatus,
  type CloudDeviceStore,
} from '../cloud/CloudDeviceStore';
import {
  canUseCloudScannerMobileActions,
  isCloudScannerPrivacyEnabled,
  maskCloudScannerMobile,
  maskCloudScannerShopName,
} from '../cloud/privacy';
import { isCloudDeviceOccupied } from '../cloud/scannerRules';

interface Props {
  /**
   * Asked while drawing, and not changed here.
   */
  store: CloudDeviceStore;
  device: CloudDevice;
  /** Whoever sees such a list for the first time learns here what "use" does. */
  isExplained: boolean;
  /** For his first scanner he is shown here how it gets onto the network. */
  isFirstOffline: boolean;
  /** Puts it onto the shop's Wi-Fi anew. */
  onConnect: () => void;
  onRemove: () => void;
  /**
   * Stands for both directions: the same button takes the scanner or releases it, depending on
   * `store.canRelease`.
   */
  onToggle: () => void;
}

/** Whoever needs a scanner that somebody else works with asks him for it. */
function callOrCopy(mobile: string) {
  // Titles and actions stay together in one list, so the index that the sheet gives back fits
  // both. The dial action is `async` so that an error thrown at once also becomes a rejection and
  // reaches the `catch` below.
  const ways = [
    {
      title: t('copy'),
      // The toast waits until the text really is on the clipboard.
      run: () => setStringAsync(mobile).then(() => Toast.show(t('copySuccess'))),
    },
    { title: t('dial'), run: async () => phone.call(mobile) },
  ];
  const options = ways.map(({ title }) => title);
  ActionSheet.showActionSheetWithOptions({ title: mobile, options }, (index) => {
    // An index without an entry does nothing. Both ways end in the same message when they fail.
    ways[index]?.run().catch(() => Toast.show(t('callNotSupportedYet')));
  });
}

/** One cloud scanner: whether it is on, and who works with it. */
export const ScannerInfoCell = observer(function ScannerInfoCell(props: Props) {
  const { store, device, isExplained, isFirstOffline, onConnect, onRemove, onToggle } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { code, name, mqttStatus, params } = device;
  // Any other status, a missing one too, counts as offline and brings up the link for connecting.
  const isOnline = mqttStatus === CloudDeviceStatus.ONLINE;
  const isOccupied = isCloudDeviceOccupied(params);
  const isPrivate = isCloudScannerPrivacyEnabled(
    stores.commonStore.tenantParams.rofa_cloud_scan_gun_privacy,
  );
  // A scanner may come without `params`; empty texts then stand in, and `mayCall` below turns out
  // false.
  const { shopName = '', mobile = '' } = params ?? {};
  // Only what is shown is masked. Empty parts are filtered out before joining, so a holder without
  // a shop name leaves no gap in front of his number.
  const holder = [
    maskCloudScannerShopName(shopName, isPrivate),
    maskCloudScannerMobile(mobile, isPrivate),
  ];
  const newbie = NewbieTaskManager.shared();
  // Set just for the first offline scanner, and only while that step of the guide is due. While it
  // is set, the button for using the scanner gives up its own step, so a cell that is both
  // explained and offline shows the connection first.
  const connecting = isFirstOffline ? newbie.dueOf('cloudScannerNetConfigEntry') : undefined;
  // `callOrCopy` gets the full number, not the masked one, so the privacy rule has to be asked
  // here before the line can be pressed. Without permission it stays plain text, with neither the
  // link's colour nor a button's role.
  const mayCall = Boolean(mobile) && canUseCloudScannerMobileActions(isPrivate);
  // Being occupied and being offline are independent: a scanner that is both shows its holder, the
  // warning that opens the help page, and the link for connecting. The hint and the guide's step
  // explain the same button, so the hint is ready only while that step isn't due. The code is
  // added to the spoken labels because each cell repeats the same buttons, and a screen reader
  // couldn't tell them apart otherwise.
  return (
    <View style={styles.card}>
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text style={styles.name} numberOfLines={1}>
            {name || code}
          </Text>
          <StatusTag
            text={t(isOnline ? 'deviceOnline' : 'deviceOffline')}
            status={isOnline ? 'success' : 'default'}
          />
        </View>
        <Text style={styles.note}>{code}</Text>
        {isOccupied ? (
          <Text
            style={[styles.note, mayCall && styles.link]}
            accessibilityRole={mayCall ? 'button' : undefined}
            onPress={mayCall ? () => callOrCopy(mobile) : undefined}
          >
            {captioned(t('scannerUsedBy'), holder.filter(Boolean).join('  '))}
          </Text>
        ) : null}
        {store.isElsewhere(device) ? (
          <Text style={styles.note}>{t('scannerIsElsewhere')}</Text>
        ) : null}
        {isOccupied && !isOnline ? (
          <Text
            style={styles.warning}
            accessibilityRole="button"
            onPress={() => openHelpDoc(AppConfig.offlineScannerDocId)}
          >
            {t('scannerIsOffline')}
          </Text>
        ) : null}
        {isOnline ? null : (
          <NewbieTaskWrapper taskStepKey={connecting} style={styles.connect}>
            <Text
              style={[styles.note, styles.link]}
              accessibilityRole="button"
              accessibilityLabel={`${t('cloudNetConfigGoConfigure')} ${code}`}
              onPress={onConnect}
            >
              {t('cloudNetConfigGoConfigure')}
            </Text>
          </NewbieTaskWrapper>
        )}
      </View>
      <FirstTimeHint
        storageKey="cloudScannerOccupyGuide"
        text={t('useScannerHint')}
        isReady={isExplained && !newbie.isDue('cloudScannerOccupyGuide')}
      >
        <NewbieTaskWrapper
          taskStepKey={isExplained && !connecting ? 'cloudScannerOccupyGuide' : undefined}
          autoDone={false}
        >
          <SecondaryButton
            isSmall
            text={t(store.canRelease(device) ? 'releaseScanner' : 'useScanner')}
            accessibilityLabel={`${t(store.canRelease(device) ? 'releaseScanner' : 'useScanner')} ${code}`}
            onPress={onToggle}
          />
        </NewbieTaskWrapper>
      </FirstTimeHint>
      <Touchable
        hitSlop={10}
        accessibilityRole="button"
        accessibilityLabel={`${t('delete')} ${code}`}
        onPress={onRemove}
      >
        <IconFont name="ic_delete" size={18} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
    </View>
  );
});

/**
 * The column of texts takes the width that the buttons leave. `connect` is aligned to the start so
 * that its wrapper is only as wide as the link and doesn't stretch across the column.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      marginHorizontal: 12,
      marginBottom: 10,
      padding: 14,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: text.value,
    note: text.note,
    connect: { alignSelf: 'flex-start' },
    link: { color: colors.qk_primaryColor },
    warning: { ...text.note, color: colors.qk_redTagColor },
  });
}
