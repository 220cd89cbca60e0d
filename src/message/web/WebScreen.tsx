import { StatusBar, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { WebPage } from '../../platform/WebPage';
import { askFeedback } from './askFeedback';
import { useWebPage, type WebPageParams } from './useWebPage';
import { WebScreenContainer } from './WebScreenContainer';

/** Shows any web page: help, the wallet, text messages, a scanned address. */
export function WebScreen(props: ScreenProps<WebPageParams>) {
  const { navigation, route } = props;
  const { hideNav, hideCloseBtn, isPhonePage, showFeedback, backHandler } = route.params;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { top } = useSafeAreaInsets();
  const { webPage, onBack, title } = useWebPage(props);

  function handleClose() {
    navigation.goBack();
    backHandler?.();
  }

  function handleFeedback() {
    const { feedbackModule = '', feedbackPlaceholder } = route.params;
    askFeedback(feedbackModule, feedbackPlaceholder);
  }

  const close = (
    <Touchable role="button" hitSlop={10} style={styles.close} onPress={handleClose}>
      <Text style={styles.action}>{t('close')}</Text>
    </Touchable>
  );

  return (
    <View style={styles.backdrop}>
      <WebScreenContainer isPhonePage={isPhonePage}>
        {hideNav ? (
          <StatusBar
            translucent
            backgroundColor="transparent"
            barStyle={theme.isDark ? 'light-content' : 'dark-content'}
          />
        ) : (
          <NavigationHeaderWithRoute
            navigationTitleItem={title}
            statusBarStyle="dark-content"
            navigationLeftItem={
              <View style={styles.back}>
                <IconFont name="ic_back" size={24} color={theme.isDark ? '#fff' : '#000'} />
                <Text style={styles.action}>{t('back')}</Text>
              </View>
            }
            onLeftClickHandler={onBack}
            besideLeftItem={hideCloseBtn ? undefined : close}
            navigationRightItem={showFeedback ? t('feedbackBtn') : undefined}
            onRightClickHandler={handleFeedback}
          />
        )}
        <DuoContentSafeAreaView
          duoEdges={hideNav ? ['top', 'bottom'] : ['bottom']}
          style={[styles.content, hideNav && { paddingTop: top }]}
        >
          <WebPage {...webPage} />
        </DuoContentSafeAreaView>
      </WebScreenContainer>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    backdrop: { flex: 1, backgroundColor: '#0000007a' },
    back: { flexDirection: 'row', alignItems: 'center' },
    close: { marginLeft: 5, paddingRight: 12 },
    action: text.value,
    content: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
