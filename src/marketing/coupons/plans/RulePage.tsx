import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { FormScroll } from '../../../components/form/FormScroll';
import { useReading } from '../../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  title: string;
  /** The rule and what holds it. */
  store: { isLoaded: boolean; dataHasEdit: boolean };
  load: () => Promise<unknown>;
  /** Starts or stops the rule, at the top of the page. */
  action?: { text: string; onPress: () => void };
  footer?: ReactNode;
  children: ReactNode;
}

/** The page of a rule that gives coupons: nothing can be changed or saved before the rule was read. */
export const RulePage = observer(function RulePage(props: Props) {
  const { navigation, route, title, store, load, action, footer, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.dataHasEdit });

  const { unread } = useReading(load);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        enableBackToHome="ask"
        navigationTitleItem={title}
        navigationRightItem={action?.text}
        onRightClickHandler={action?.onPress}
        onLeftClickHandler={leave}
      />
      {store.isLoaded ? (
        <DuoContentSafeAreaView style={styles.page}>
          <FormScroll>{children}</FormScroll>
          {footer}
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
      <CustomKeyboardToolbar />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
