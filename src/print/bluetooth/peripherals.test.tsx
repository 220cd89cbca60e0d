// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { PopupHost } from '../../components/popup/PopupHost';
import type { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { OverlayHost } from '../../platform/overlay';
import { DeviceLab } from './DeviceLab';
import {
  queryPeripherals,
  queryPeripheralWithMac,
  queryPeripheralWithUUID,
  updatePeripheral,
} from './knownPeripherals';
import { PeripheralsError } from './PeripheralsError';
import { PeripheralsErrorDealSvc } from './PeripheralsErrorDealSvc';

afterEach(cleanup);

test('a device keeps its first name, and is found by its newest identifier', async () => {
  stores.commonStore = { unitId: 12, shopId: 34, businessParams: {} } as CommonStore;
  await updatePeripheral('', 'nameless', 'printer');
  await updatePeripheral('AA:BB', 'first', 'Receipts');
  await updatePeripheral('AA:BB', 'second', 'another name');
  const printer = { mac: 'AA:BB', uuid: 'second', name: 'Receipts' };
  expect(await queryPeripherals()).toEqual([printer]);
  expect(await queryPeripheralWithMac('AA:BB')).toEqual(printer);
  expect(await queryPeripheralWithUUID('second')).toEqual(printer);
  expect(await queryPeripheralWithUUID('first')).toBeUndefined();
});

function showMessages() {
  const metrics = {
    frame: { x: 0, y: 0, width: 390, height: 844 },
    insets: { top: 0, left: 0, right: 0, bottom: 0 },
  };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost />
    </SafeAreaProvider>,
  );
}

const service = PeripheralsErrorDealSvc.getInstance();

test('three failures for want of the same things open one window, whose rows lead to the cure', async () => {
  showMessages();
  const lab = new DeviceLab().install();
  lab.switchAdapter(false);
  lab.isLocationServiceOn = false;
  const error = () => Object.assign(new PeripheralsError('off'), { bleEnable: false });
  const show = vi.spyOn(PopupHost, 'show');
  const told = service.dealError(error());
  await Promise.all([service.dealError(error()), service.dealError(error())]);
  const staysUntilRead = expect.objectContaining({ maskClosable: false });
  expect(show.mock.calls).toEqual([[expect.anything(), staysUntilRead]]);
  fireEvent.click(await screen.findByText(t('needsBluetooth')));
  await waitFor(() => expect(screen.getAllByText(t('toSet'))).toHaveLength(1));
  expect(screen.queryByText(t('needsNearbyPermission'))).toBeNull();
  fireEvent.click(screen.getByText(t('needsLocationService')));
  await screen.findByText(t('bluetoothNeedsDone'));
  expect(lab.isAdapterOn).toBe(true);
  fireEvent.click(screen.getByText(t('iKnow')));
  await told;
  expect(service.bleErrModalHasShow).toBe(false);
});

test('a wait that was cancelled is no news; any other failure is told', async () => {
  showMessages();
  await service.dealError(new Error('USER_CANCEL_ERROR'));
  await service.dealError(new PeripheralsError('蓝牙设备异常'));
  await screen.findByText('蓝牙设备异常');
  expect(screen.queryByText('USER_CANCEL_ERROR')).toBeNull();
});
