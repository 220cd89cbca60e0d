/*
 * Lets the user give the name and password of the Wi-Fi for the device, by typing, scanning,
 * taking the phone's current network or choosing from a list. The session holds the values and
 * `setup` holds whether the list is open; only the hiding of the password is kept here. WifiInput
 * draws the fields and errors, PhoneWifi the links that ask the phone, and WifiList the networks
 * found. A chosen network is handed to the session, from which the fields take their text.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { SecretTextInput } from '../../components/form/SecretTextInput';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { wifiPhone } from '../../platform/wifiPhone';
import type { CloudDeviceNetConfigSession } from '../netConfig/CloudDeviceNetConfigSession';
import type { WifiNetwork } from '../wifi/wifiNames';
import type { CloudDeviceSetup } from './CloudDeviceSetup';
import { WifiTrouble } from './WifiTrouble';

/**
 * Taken from the session's own type, so a new error there makes CURRENT_ERRORS incomplete and
 * fails the type check until it gets a text.
 */
type CurrentError = NonNullable<CloudDeviceNetConfigSession['currentWifiError']>;

/**
 * 'permission' is left out because WifiInput shows it through WifiTrouble, which can offer a
 * button as well as a text.
 */
const CURRENT_ERRORS: Record<Exclude<CurrentError, 'permission'>, TextKey> = {
  unsupported: 'cloudNetConfigWifiErrorUnsupported',
  'device-hotspot': 'cloudNetConfigOnDeviceHotspot',
  unavailable: 'cloudNetConfigCurrentWifiUnknown',
  failed: 'cloudNetConfigCurrentWifiUnknown',
};

/** The network on which the device is to work. */
export const WifiInput = observer(function WifiInput({ setup }: { setup: CloudDeviceSetup }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Lives only as long as the component, so the password is hidden again whenever the input is
  // mounted anew.
  const [isSecret, setIsSecret] = useState(true);
  const { session, isWifiListShown } = setup;
  // The error about the current network takes one of two forms. 'permission' gives WifiTrouble,
  // but only while the list is closed, for the open list shows a WifiTrouble of its own when it
  // fails. The others give a line of text, whether the list is open or not.
  const { wifiName, wifiPassword, currentWifiError } = session;
  return (
    <>
      <View style={styles.header}>
        <Text style={styles.title}>{t('cloudNetConfigStoreWifi')}</Text>
        <DebouncedTouchable
          style={styles.scan}
          hitSlop={10}
          accessibilityRole="button"
          onPress={() => setup.scanWifi()}
        >
          <IconFont name="ic_scan" size={16} color={colors.qk_primaryColor} />
          <Text style={styles.link}>{t('cloudNetConfigScanWifi')}</Text>
        </DebouncedTouchable>
      </View>
      <SecretTextInput
        style={styles.field}
        placeholder={t('cloudNetConfigWifiName')}
        value={wifiName}
        onChangeText={(text) => session.changeWifiName(text)}
      />
      <View style={[styles.field, styles.password]}>
        <SecretTextInput
          style={styles.passwordInput}
          placeholder={t('cloudNetConfigWifiPassword')}
          secret={isSecret}
          secretValue={wifiPassword}
          value={wifiPassword}
          onChangeText={(text) => session.changeWifiPassword(text)}
          onSubmitEditing={() => session.submit()}
        />
        <Touchable
          hitSlop={12}
          accessibilityRole="button"
          accessibilityLabel={t(isSecret ? 'showPassword' : 'hidePassword')}
          onPress={() => setIsSecret(!isSecret)}
        >
          <IconFont
            name={isSecret ? 'ic_eye_off' : 'ic_eye'}
            size={20}
            color={colors.qk_tertiaryInfoColor}
          />
        </Touchable>
      </View>
      {currentWifiError === 'permission' && !isWifiListShown ? (
        <WifiTrouble reason="location-permission" />
      ) : null}
      {currentWifiError && currentWifiError !== 'permission' ? (
        <Text style={styles.error}>{t(CURRENT_ERRORS[currentWifiError])}</Text>
      ) : null}
      {session.modelEntry?.only24G ? (
        <Text style={styles.note}>{t('cloudNetConfigOnly24G')}</Text>
      ) : null}
      <PhoneWifi setup={setup} />
      {isWifiListShown ? <WifiList setup={setup} /> : null}
    </>
  );
});

/** What the phone knows of the networks here saves typing; browsers know nothing of them. */
const PhoneWifi = observer(function PhoneWifi({ setup }: { setup: CloudDeviceSetup }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { session, isWifiListShown } = setup;
  // Without the radio neither link is drawn. With it the current network can be asked for, while
  // the link to the list also needs a known `apiLevel`.
  if (!wifiPhone.radio) return null;
  return (
    <View style={styles.links}>
      <Touchable
        hitSlop={8}
        accessibilityRole="button"
        onPress={() => session.refreshCurrentWifi(true)}
      >
        <Text style={styles.link}>{t('cloudNetConfigUseCurrentWifi')}</Text>
      </Touchable>
      {wifiPhone.apiLevel === undefined ? null : (
        <Touchable
          hitSlop={8}
          accessibilityRole="button"
          onPress={() => setup.showWifiList(!isWifiListShown)}
        >
          <Text style={styles.link}>
            {t(isWifiListShown ? 'cloudNetConfigHideWifiList' : 'cloudNetConfigChooseWifi')}
          </Text>
        </Touchable>
      )}
    </View>
  );
});

const WifiList = observer(function WifiList({ setup }: { setup: CloudDeviceSetup }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { session } = setup;
  // The order matters: loading hides an error or networks that may be left from an earlier search,
  // and an error hides the networks.
  if (session.wifiListLoading) return <ActivityIndicator color={colors.qk_tertiaryInfoColor} />;
  if (session.wifiListError) return <WifiTrouble reason={session.wifiListError} />;
  const { available, unavailable } = session.wifiChoices;
  // Both lists have to be empty for this text. If only unavailable networks were found, they are
  // still listed, greyed out.
  if (!available.length && !unavailable.length) {
    return <Text style={styles.note}>{t('cloudNetConfigNoWifiFound')}</Text>;
  }
  // Handed only to the available networks. Closing the list after the choice also lets a
  // 'permission' error show again, since WifiInput holds that back while the list is open.
  const choose = (network: WifiNetwork) => {
    session.chooseWifi(network);
    setup.showWifiList(false);
  };
  // One name may be heard on several bands, so the frequency is part of the key: 'Shop-2412' and
  // 'Shop-5180' stay apart, and a network without a frequency gives 'Shop-0'. The two lists are
  // separate arrays to React, so a key may occur in both.
  const keyOf = ({ SSID, frequency = 0 }: WifiNetwork) => `${SSID}-${frequency}`;
  return (
    <View>
      {available.map((network) => (
        <WifiItem key={keyOf(network)} network={network} onChoose={choose} />
      ))}
      {unavailable.map((network) => (
        <WifiItem key={keyOf(network)} network={network} />
      ))}
    </View>
  );
});

/** Without `onChoose` the device can't join it. */
function WifiItem(props: { network: WifiNetwork; onChoose?: (network: WifiNetwork) => void }) {
  // A missing `onChoose` both disables the touch and greys the name, so the two can't disagree.
  const { network, onChoose } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable
      style={styles.item}
      disabled={!onChoose}
      accessibilityRole="button"
      onPress={() => onChoose?.(network)}
    >
      <Text style={[styles.itemText, !onChoose && styles.disabled]} numberOfLines={1}>
        {network.SSID}
      </Text>
    </DebouncedTouchable>
  );
}

/**
 * `field` is the box of the name and of the password row alike; in the row `passwordInput` takes
 * the width that the eye button leaves.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
    title: text.heading,
    scan: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    link: { ...text.body, color: colors.qk_primaryColor },
    field: { paddingHorizontal: 14, borderRadius: 8, backgroundColor: colors.qk_primaryFillColor },
    password: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    passwordInput: { flex: 1 },
    error: { ...text.note, color: colors.qk_redColor },
    note: text.note,
    links: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: 12 },
    item: {
      minHeight: 44,
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    itemText: text.name,
    disabled: { color: colors.qk_quaternaryInfoColor },
  });
}
