import { useState } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityEditPage, type ActivityEditParams } from './ActivityEditPage';
import { BuyXFreeYActEditStore } from './BuyXFreeYActEditStore';

export function BuyXFreeYActEditScreen(props: ScreenProps<ActivityEditParams | undefined>) {
  const [store] = useState(() => new BuyXFreeYActEditStore(props.route.params));
  return <ActivityEditPage {...props} store={store} />;
}
