import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { backPress } from '../../platform/backPress';
import { WebPage } from '../../platform/WebPage';

interface Props {
  navigation: ScreenProps['navigation'];
  title: string;
  url: string;
  /** Takes the user back to what sent them here. */
  backHandler?: () => void;
}

/** A document of the maker, readable without a login. */
export function DocumentScreen({ navigation, title, url, backHandler }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);

  function goBack() {
    if (!navigation.isFocused()) return false;
    backHandler?.();
    navigation.goBack();
    return true;
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: a route keeps its parameters
  useEffect(() => backPress.subscribe(goBack), []);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        statusBarStyle="dark-content"
        onLeftClickHandler={goBack}
      />
      <WebPage url={url} />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
