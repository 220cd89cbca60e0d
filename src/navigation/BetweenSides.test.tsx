// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { Text, useWindowDimensions } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { useLayout } from '../components/theme/DuoMeasuredLayout';
import { BetweenSides } from './BetweenSides';

// On a device with panes the children would come back without any frame, and there would be
// nothing to measure.
vi.mock('../duo/isDuoNavigatorCapableAtLaunch', () => ({ isDuoNavigatorCapableAtLaunch: false }));

/**
 * Shows the difference from the window instead of the width, so the test doesn't depend on the
 * size of the window.
 */
function Page() {
  const { left, width } = useLayout();
  const narrower = useWindowDimensions().width - width;
  return <Text testID="page">{`from ${left}, narrower by ${narrower}`}</Text>;
}

afterEach(cleanup);

test('a phone on its side shows its pages between the camera and the system’s buttons', () => {
  render(
    <SafeAreaInsetsContext value={{ top: 0, bottom: 21, left: 59, right: 48 }}>
      <BetweenSides>
        <Page />
      </BetweenSides>
    </SafeAreaInsetsContext>,
  );
  // The left inset is the start, and 59 + 48 = 107 is lost in width.
  expect(screen.getByTestId('page').textContent).toBe('from 59, narrower by 107');
});
