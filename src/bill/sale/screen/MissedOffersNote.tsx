import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { NoteLink } from '../../../components/form/NoteLink';
import { t } from '../../../core/texts/i18n';
import { missesOffers } from '../missesOffers';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Pieces that are added one after the other are one question. */
const PAUSE_MS = 500;

/** On an order whose goods a sale would give for less. */
export const MissedOffersNote = observer(function MissedOffersNote({
  order,
}: {
  order: SaleEditorStore;
}) {
  const [areMissed, setAreMissed] = useState(false);
  const content = JSON.stringify(order.promotions.question);

  // biome-ignore lint/correctness/useExhaustiveDependencies: other goods are another question
  useEffect(() => {
    let isNewest = true;
    const timer = setTimeout(async () => {
      // Nobody needs it to go on.
      const answer = await missesOffers(order).catch(() => false);
      if (isNewest) setAreMissed(answer);
    }, PAUSE_MS);
    return () => {
      isNewest = false;
      clearTimeout(timer);
    };
  }, [order, content]);

  return areMissed ? <NoteLink text={t('ordersTakeNoOffers')} /> : null;
});
