/*
 * Builds a popup guide with a small drawn ranking, and opens it through PopupHost. Calling show
 * opens it every time, while showOnce first checks the screen and the language and then lets
 * onceOnDevice decide. The guide closes itself through the popup context, so it has to be rendered
 * inside the popup host.
 */
import { useContext } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { RankIcon } from '../../components/ranking/RankIcon';
import { SortIcon, SortType } from '../../components/ranking/SortIcon';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { onceOnDevice } from '../../core/saving/onceOnDevice';
import { isChineseLocale, t } from '../../core/texts/i18n';

/**
 * Identifies this guide to onceOnDevice. A changed value would count as a guide not yet shown.
 */
const STORAGE_KEY = 'isFirstLookPerformance';

/** Explains the ranking of the staff to who sees it for the first time. */
export const PerformanceModal = {
  // The mask does not close the guide, so the reader leaves it with the button at its foot. The
  // optional handler is passed on to run after the popup has gone; showOnce gives none.
  show(onHideHandler?: () => void) {
    PopupHost.show(<Guide />, {
      unique: true,
      maskClosable: false,
      onModalDidHidden: onHideHandler,
    });
  },

  /** Once on each device, where there is room for it and its words are understood. */
  async showOnce() {
    // This check comes before onceOnDevice on purpose: a visit in landscape or in another language
    // returns early and does not use up the one showing.
    if (ScreenScale.isLandscape() || !isChineseLocale()) return;
    await onceOnDevice(STORAGE_KEY, () => PerformanceModal.show());
  },
};

/**
 * Bar lengths as shares of the track, which also serve as React keys and so must differ. Keep them
 * falling and no greater than 1, to agree with the descending sort icon and the ranks: the second
 * entry, 0.7, has index 1 and is drawn as rank 2 with a bar 70% wide.
 */
const ROWS = [1, 0.7, 0.45];

function Guide() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();
  return (
    <View style={[styles.box, { width }]}>
      <Text style={styles.title}>{t('performanceGuideTitle')}</Text>
      <View style={styles.picture}>
        <View style={[styles.row, styles.head]}>
          <Text style={styles.column}>{t('performance')}</Text>
          <SortIcon sortType={SortType.Desc} />
        </View>
        {ROWS.map((share, index) => (
          <View key={share} style={styles.row}>
            <RankIcon rank={index + 1} size={22} showType="icon" />
            <View style={styles.name} />
            <View style={styles.track}>
              <View style={[styles.bar, { width: `${share * 100}%` }]} />
            </View>
          </View>
        ))}
      </View>
      <Text style={styles.text}>{t('performanceGuide')}</Text>
      <TouchableOpacity style={styles.button} role="button" onPress={() => popup.close()}>
        <Text style={styles.buttonText}>{`${t('understood')}～`}</Text>
      </TouchableOpacity>
    </View>
  );
}

/**
 * The track's flex gives the bars a width to take their percentage of; without it the shares would
 * have nothing to measure against. The picture hides its overflow so that the rows keep within its
 * rounded corners. Round ends come from a radius of half the height, as with the button's 22 for
 * 44, so change the two together.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      alignItems: 'center',
      gap: 16,
      padding: 20,
      borderRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: text.heading,
    picture: {
      alignSelf: 'stretch',
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    row: { height: 36, flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 12 },
    head: { justifyContent: 'flex-end', gap: 4 },
    column: { ...text.caption, color: colors.qk_primaryColor },
    name: { width: 48, height: 8, borderRadius: 4, backgroundColor: colors.qk_primaryBorderColor },
    track: { flex: 1 },
    bar: { height: 10, borderRadius: 5, backgroundColor: colors.qk_blueColor },
    text: { ...text.body, alignSelf: 'stretch' },
    button: {
      height: 44,
      minWidth: 120,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 20,
      borderRadius: 22,
      backgroundColor: colors.qk_primaryButtonColor,
    },
    buttonText: { ...text.body, color: colors.qk_depthBgInfoColor },
  });
}
