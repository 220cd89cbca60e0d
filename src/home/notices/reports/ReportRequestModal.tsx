/*
 * Shows the owner a chain's request as a list of shops to tick, with one button to refuse all and
 * one to allow the ticked ones. The store made from the request holds the ticks and sends the
 * answer; the window draws them and closes itself once the answer has gone through. Putting off
 * sends nothing and leaves it to the caller to ask again.
 */
import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { SecondaryButton } from '../../../components/form/SecondaryButton';
import { Touchable } from '../../../components/form/Touchable';
import { Tick } from '../../../components/icons/Tick';
import { BackPress } from '../../../components/popup/BackPress';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { PopupHost } from '../../../components/popup/PopupHost';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { listed } from '../../../core/texts/punctuation';
import { type ReportRequest, ReportRequestStore } from './ReportRequestStore';

interface Props {
  request: ReportRequest;
  /** The owner wants to be asked again in five minutes. */
  onLater: () => void;
}

/**
 * Being an observer, it draws again when a tick changes or the report names arrive.
 */
const Content = observer(function ReportRequestContent({ request, onLater }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const window = useWindowDimensions();
  const popup = useContext(PopupContext);
  // The initializer runs once, so the ticks outlive each new drawing; another request passed to
  // the same window would not replace the store.
  const [store] = useState(() => new ReportRequestStore(request));
  const { reports, ticked } = store;

  // The report names are loaded apart from the request. If that fails, the error is shown and the
  // line with the names stays away, but the owner can still answer.
  useEffect(() => {
    store.fetchReports().catch(showError);
  }, [store]);

  // Closes after the server has taken the answer. When sending fails, the window stays open with
  // its ticks, so the owner can try again.
  async function answer(send: () => Promise<void>) {
    try {
      await withLoading(send);
      await popup.close();
      Toast.success(t('answered'));
    } catch (error) {
      showError(error);
    }
  }

  // The back press and the button share this way out. The window is closed before onLater runs, so
  // it no longer stands in the way of what the caller does next.
  const putOff = () => popup.close().then(onLater);

  const names = listed(reports.map(({ name }) => name));
  // The box is 400 high but leaves 32 of the window free: in a window 360 high it shrinks to 328,
  // and the list gives up the room.
  return (
    <View style={[styles.box, { maxHeight: window.height - 32 }]}>
      <BackPress onBack={putOff} />
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          {t('reportRequest')}
        </Text>
        <SecondaryButton isSmall text={t('inFiveMinutes')} onPress={putOff} />
      </View>
      <Text style={styles.note}>{t('reportRequestOf', { name: request.chainName })}</Text>
      {names ? <Text style={styles.note}>{t('requestedReports', { reports: names })}</Text> : null}
      <ScrollView style={styles.list}>
        {request.rows.map((shop) => (
          <ShopRow
            key={shop.shopId}
            name={shop.shopName ?? String(shop.shopId)}
            isTicked={ticked.has(shop)}
            onPress={() => ticked.toggle(shop)}
          />
        ))}
      </ScrollView>
      <View style={styles.foot}>
        <DebouncedTouchable
          accessibilityRole="button"
          style={styles.button}
          onPress={() => answer(() => store.rejectRequest())}
        >
          <Text style={styles.refuse}>{t('refuseAll')}</Text>
        </DebouncedTouchable>
        <DebouncedTouchable
          accessibilityRole="button"
          style={styles.button}
          disabled={!ticked.size}
          onPress={() => answer(() => store.resolveRequest())}
        >
          <Text style={[styles.allow, !ticked.size && styles.off]}>{t('allowTicked')}</Text>
        </DebouncedTouchable>
      </View>
    </View>
  );
});

interface RowProps {
  name: string;
  isTicked: boolean;
  onPress: () => void;
}

/**
 * Holds no state of its own: the tick comes from the store by way of the parent, and a press goes
 * back the same way.
 */
function ShopRow({ name, isTicked, onPress }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable role="checkbox" aria-checked={isTicked} style={styles.row} onPress={onPress}>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      <Tick isOn={isTicked} />
    </Touchable>
  );
}

/** Asks the owner which shops' reports the head office may see. */
export const ReportRequestModal = {
  // With maskClosable off, the window is left by an answer or by putting it off, and the latter
  // calls onLater.
  show: (props: Props) =>
    PopupHost.show(<Content {...props} />, { unique: true, maskClosable: false }),
};

/**
 * Serves both the window and its rows, which each call it with the current theme.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The hairline above each row and above the foot, spread first into both styles.
  const line = {
    borderColor: colors.qk_popBorderColor,
    borderTopWidth: StyleSheet.hairlineWidth,
  };
  // Head and foot keep their height while the list takes the rest and scrolls. The two buttons
  // share the foot in equal halves. The off style dims the text alone; the disabled prop is what
  // stops the press.
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      height: 400,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 8,
      padding: 16,
      paddingBottom: 8,
    },
    title: { ...text.heading, flexShrink: 1 },
    note: { ...text.note, paddingHorizontal: 16, paddingBottom: 8 },
    list: { flex: 1 },
    row: {
      ...line,
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      marginHorizontal: 16,
    },
    name: { ...text.value, flexShrink: 1 },
    foot: { ...line, height: 50, flexDirection: 'row' },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 8 },
    refuse: { ...text.name, textAlign: 'center', color: colors.qk_secondaryInfoColor },
    allow: { ...text.name, textAlign: 'center', fontWeight: '500', color: colors.qk_primaryColor },
    off: { opacity: 0.45 },
  });
}
