/*
 * Shows a card with what Bluetooth still lacks, one row for each need, and leads the user to the
 * permission, setting or switch that helps. The needs are read whenever the application is in the
 * foreground again and after each cure. Rows that have appeared stay while the card is open, so a
 * cured need is seen turning green instead of vanishing. The message changes once no shown row
 * lacks anything.
 */
import { useCallback, useContext, useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, useWindowDimensions, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { Tick } from '../../components/icons/Tick';
import { PopupContext } from '../../components/popup/ModalContainer';
import { showError } from '../../components/popup/showError';
import { useIsForeground } from '../../components/scan/useIsForeground';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { bluetoothPhone } from '../../platform/bluetoothPhone';
import { type BluetoothNeeds, bluetoothNeeds } from './bluetoothNeeds';

/** Who refused for good isn't asked again: only the settings help then. */
const orInSettings = async (request: Promise<boolean>) => {
  // A refusal, whether just given or remembered by the system, leads to the application's
  // settings. They are only opened here; what was changed in them is read when the user comes
  // back.
  if (!(await request)) await bluetoothPhone.openApplicationSettings();
};

/**
 * The order here is the order of the rows on the card. Each need names a flag that is true when
 * the phone has it, and its cure may end without having changed anything.
 */
const CURES: { need: keyof BluetoothNeeds; title: TextKey; cure: () => Promise<unknown> }[] = [
  {
    need: 'locationPermissionEnable',
    title: 'needsLocationPermission',
    cure: () => orInSettings(bluetoothPhone.requestLocation()),
  },
  {
    need: 'permissionEnable',
    title: 'needsNearbyPermission',
    cure: () =>
      orInSettings(bluetoothPhone.requestNearbyDevices().then((answer) => answer === 'granted')),
  },
  {
    need: 'locationServiceEnable',
    title: 'needsLocationService',
    cure: () => bluetoothPhone.openLocationSettings(),
  },
  {
    need: 'bleEnable',
    title: 'needsBluetooth',
    // Who says no to the question has been understood.
    cure: async () => bluetoothPhone.radio?.requestBluetoothEnabled().catch(() => undefined),
  },
];

/** What Bluetooth lacks on this phone: each row leads to its cure and turns green after it. */
export function ErrorContainer() {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const popup = useContext(PopupContext);
  // Four fifths of the window, but at most 320: a window of 360 gives 288, one of 412 gives 320.
  const width = Math.min(320, useWindowDimensions().width * 0.8);
  const isForeground = useIsForeground();
  // Rows that were missing at some check since the card opened, including those cured since.
  const [missing, setMissing] = useState<typeof CURES>([]);
  // Undefined until the first check has ended.
  const [needs, setNeeds] = useState<BluetoothNeeds>();

  const check = useCallback(async () => {
    const found = await bluetoothNeeds();
    setNeeds(found);
    // Filtering the full table keeps its order, even when a need goes missing later. If the
    // location service and Bluetooth were missing and the radio is now on, both rows stay; should
    // the nearby permission then be lost, its row comes above them. The comparison by identity
    // works because the rows are taken from that same table.
    setMissing((rows) => CURES.filter((row) => rows.includes(row) || !found[row.need]));
  }, []);

  // The settings are another application.
  useEffect(() => {
    // Runs when the card opens in the foreground and at each return to it, which is how changes
    // made in the settings are noticed.
    if (isForeground) check().catch(showError);
  }, [isForeground, check]);

  // Before the first check there are no rows, and a test of every row would succeed on an empty
  // list; asking for the needs first keeps the card from saying too early that all is done.
  const isDone = needs && missing.every(({ need }) => needs[need]);
  return (
    <View style={[styles.card, { width }]}>
      <Text style={styles.title}>{t('bluetoothNeedsTitle')}</Text>
      <Text style={styles.message}>{t(isDone ? 'bluetoothNeedsDone' : 'bluetoothNeedsTip')}</Text>
      {missing.map(({ need, title, cure }) => {
        // Read from the latest check, so a green row turns back if its need is lost again. A row
        // that is there can't be tapped. For the others the check follows the cure, and a cure
        // that fails shows its error instead.
        const isThere = needs?.[need];
        return (
          <ListViewTextArrowCell
            key={need}
            title={t(title)}
            titleTextStyle={isThere && styles.there}
            style={styles.row}
            arrowHidden={isThere}
            accessoryView={
              isThere ? (
                <Tick isOn color={theme.colors.qk_greenColor} />
              ) : (
                <Text style={styles.go}>{t('toSet')}</Text>
              )
            }
            tapHandler={isThere ? undefined : () => cure().then(check).catch(showError)}
          />
        );
      })}
      <TouchableOpacity
        style={styles.button}
        accessibilityRole="button"
        onPress={() => popup.close()}
      >
        <Text style={styles.buttonText}>{t('iKnow')}</Text>
      </TouchableOpacity>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The shared text styles are spread first, so that the entries after them win, such as the
  // button's own colour.
  return StyleSheet.create({
    card: {
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, marginTop: 18, textAlign: 'center' },
    message: {
      ...text.note,
      marginTop: 6,
      marginBottom: 12,
      paddingHorizontal: 16,
      textAlign: 'center',
    },
    row: { minHeight: 48, paddingLeft: 20, backgroundColor: 'transparent' },
    there: { color: colors.qk_greenColor },
    go: { ...text.link, flexShrink: 0 },
    button: {
      height: 48,
      marginTop: 8,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    buttonText: { ...text.name, color: colors.qk_primaryColor },
  });
}
