import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useRenewal } from '../../components/list/useRenewal';

const RENEW_MS = 15_000;

/** Whoever waits for a payment sees it come, whichever till takes it. */
export function useComingPayments(read: () => Promise<unknown>) {
  const renew = useRenewal(read);
  useFocusEffect(
    useCallback(() => {
      const timer = setInterval(renew, RENEW_MS);
      return () => clearInterval(timer);
    }, [renew]),
  );
}
