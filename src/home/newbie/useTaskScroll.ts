import { reaction } from 'mobx';
import { useEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import type { NewbieTaskCode } from '../../components/guide/newbie/newbieTaskSteps';
import { interactions } from '../../platform/interactions';

/** Their buttons stand on the lower cards, which a phone doesn't show at first. */
const LOWER: (NewbieTaskCode | undefined)[] = ['createCustomer', 'createSpu'];

/** For the home page's list: it shows the button with which a first job begins. */
export function useTaskScroll() {
  const scroll = useRef<ScrollView>(null);
  useEffect(() => {
    const manager = NewbieTaskManager.shared();
    return reaction(
      () => (manager.isChosen ? manager.currentTask : undefined),
      (task) => {
        if (LOWER.includes(task)) interactions.after(() => scroll.current?.scrollToEnd());
      },
    );
  }, []);
  return scroll;
}
