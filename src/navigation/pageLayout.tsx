import type { ReactElement } from 'react';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { ErrorBoundary } from './ErrorBoundary';
import { ErrorPage } from './ErrorPage';
import type { ScreenProps } from './ScreenProps';

interface Page {
  navigation: unknown;
  children: ReactElement;
}

/** For a navigator's `screenLayout`: a page that can't be drawn takes no other one along. */
export function pageLayout({ navigation, children }: Page) {
  const page = navigation as ScreenProps['navigation'];
  // Tabs stand below a header of their own.
  const hasHeader = (page.getState()?.type as string) !== 'tab';
  const header = hasHeader && <NavigationHeaderWithRoute navigation={page} />;
  return (
    <ErrorBoundary
      renderError={(error, drawAgain) => (
        <ErrorPage error={error} header={header} onReload={drawAgain} />
      )}
    >
      {children}
    </ErrorBoundary>
  );
}
