import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { FormScroll } from '../../../components/form/FormScroll';
import { useReading } from '../../../components/list/useReading';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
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
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.dataHasEdit });

  const { unread } = useReading(load);

  return (
    <Page>
      <NavigationHeaderWithRoute
        enableBackToHome="ask"
        navigationTitleItem={title}
        navigationRightItem={action?.text}
        onRightClickHandler={action?.onPress}
        onLeftClickHandler={leave}
      />
      {store.isLoaded ? (
        <DuoContentSafeAreaView>
          <FormScroll>{children}</FormScroll>
          {footer}
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
      <CustomKeyboardToolbar />
    </Page>
  );
});
