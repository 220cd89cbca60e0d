import { useEffect, useState } from 'react';

const WAIT_MS = 60_000;

/** Seconds until another code may be sent, and what starts them anew. */
export function useCountdown(isRunning: boolean): [seconds: number, restart: () => void] {
  const [end, setEnd] = useState(isRunning ? Date.now() + WAIT_MS : 0);
  const [now, setNow] = useState(Date.now);
  const secondsLeft = Math.min(Math.max(Math.ceil((end - now) / 1000), 0), WAIT_MS / 1000);
  const isWaiting = secondsLeft > 0;

  useEffect(() => {
    if (!isWaiting) return;
    const timer = setInterval(() => setNow(Date.now()), 500);
    return () => clearInterval(timer);
  }, [isWaiting]);

  return [
    secondsLeft,
    () => {
      setNow(Date.now());
      setEnd(Date.now() + WAIT_MS);
    },
  ];
}
