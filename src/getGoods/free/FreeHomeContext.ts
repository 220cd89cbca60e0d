import { createContext, type ReactElement } from 'react';

interface FreeHome {
  primaryHome: ReactElement;
  /** The primary home is shown, not the older pages. */
  showPrimary: boolean;
  onBackToPrimary: () => void;
}

/** Which of its two contents the home of a free account shows. */
export const FreeHomeContext = createContext<FreeHome | undefined>(undefined);
