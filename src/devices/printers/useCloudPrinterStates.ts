import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useState } from 'react';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { CloudPrinterStates } from './CloudPrinterStates';

const INTERVAL_MS = 10_000;

/** Which cloud printers are on, asked again and again while the page is in front. */
export function useCloudPrinterStates(isNeeded = true) {
  const page = useContext(NavigationContext);
  const [states] = useState(() => new CloudPrinterStates());

  useEffect(() => {
    if (!isNeeded || !stores.commonStore.thirdPartyServerUrl.printerUrl) return;
    const load = () => {
      if (page?.isFocused() !== false) states.load();
    };
    load();
    const timer = setInterval(load, INTERVAL_MS);
    const stopListening = page?.addListener('focus', load);
    // On a wide screen that happens beside this page.
    const look = () => states.load();
    EventBus.on(EventTypes.CLOUD_DEVICE_NET_CONFIG_SUCCESS, look);
    return () => {
      EventBus.off(EventTypes.CLOUD_DEVICE_NET_CONFIG_SUCCESS, look);
      clearInterval(timer);
      stopListening?.();
      states.leave();
    };
  }, [isNeeded, page, states]);
  return states;
}
