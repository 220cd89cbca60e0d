import { useEffect } from 'react';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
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
  function goBack() {
    if (!navigation.isFocused()) return false;
    backHandler?.();
    navigation.goBack();
    return true;
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: a route keeps its parameters
  useEffect(() => backPress.subscribe(goBack), []);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        statusBarStyle="dark-content"
        onLeftClickHandler={goBack}
      />
      <WebPage url={url} />
    </Page>
  );
}
