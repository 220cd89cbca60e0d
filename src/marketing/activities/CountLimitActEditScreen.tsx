import { useState } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityEditPage, type ActivityEditParams } from './ActivityEditPage';
import { CountLimitActEditStore } from './CountLimitActEditStore';

export function CountLimitActEditScreen(props: ScreenProps<ActivityEditParams | undefined>) {
  const [store] = useState(() => new CountLimitActEditStore(props.route.params));
  return <ActivityEditPage {...props} store={store} />;
}
