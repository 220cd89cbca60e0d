import { useState } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityEditPage, type ActivityEditParams } from './ActivityEditPage';
import { CommonActEditStore } from './CommonActEditStore';

export function CommonActEditScreen(props: ScreenProps<ActivityEditParams | undefined>) {
  const [store] = useState(() => new CommonActEditStore(props.route.params));
  return <ActivityEditPage {...props} store={store} />;
}
