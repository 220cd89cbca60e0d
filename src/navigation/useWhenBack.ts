import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef } from 'react';

/** Does something each time the user comes back to the page: what it shows may have changed elsewhere. */
export function useWhenBack(follow: () => unknown) {
  const page = useRef({ follow, wasLeft: false });
  page.current.follow = follow;
  useFocusEffect(
    useCallback(() => {
      const { current } = page;
      if (current.wasLeft) current.follow();
      return () => {
        current.wasLeft = true;
      };
    }, []),
  );
}
