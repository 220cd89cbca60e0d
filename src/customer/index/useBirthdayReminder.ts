import { useEffect } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TargetType } from '../TargetType';
import { remindOfBirthdays } from './remindOfBirthdays';

/** Whoever opens the customers hears whose birthday is near. */
export function useBirthdayReminder(navigation: ScreenProps['navigation'], kind: TargetType) {
  useEffect(() => {
    if (kind !== TargetType.customer) return;
    remindOfBirthdays(() => navigation.isFocused()).catch(() => undefined);
  }, [navigation, kind]);
}
