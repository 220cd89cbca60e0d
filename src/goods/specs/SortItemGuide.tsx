import { useContext } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppStorage } from '../../core/AppStorage';
import { isChineseLocale, t } from '../../core/texts/i18n';

const key = 'isFirstLookSortItemFun';

function Guide() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  return (
    <Pressable style={styles.card} onPress={() => popup.close()}>
      <Text style={styles.text}>{t('sortItemGuide')}</Text>
      <Text style={styles.button}>{t('understood')}</Text>
    </Pressable>
  );
}

/** Explains the order of colours and sizes when one of their pages is opened for the first time. */
export const SortItemGuide = {
  async showOnce(topOffset: number) {
    if (ScreenScale.isLandscape() || !isChineseLocale()) return;
    const state = await AppStorage.load({ key }).catch((error: Error) => error.name);
    if (state !== 'NotFoundError') return;
    const containerStyle = { justifyContent: 'flex-start', paddingTop: topOffset } as const;
    PopupHost.show(<Guide />, { maskClosable: true, containerStyle });
    AppStorage.save({ key, data: '1' }).catch(() => undefined);
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    card: {
      width: 280,
      padding: 16,
      gap: 12,
      borderRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    text: { ...texts(theme).body, lineHeight: 22 },
    button: { ...texts(theme).link, textAlign: 'right' },
  });
}
