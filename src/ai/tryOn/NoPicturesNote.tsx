import { useEffect, useState } from 'react';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import { AiTryOnApi } from './AiTryOnApi';

/** Says to the shop, before its customers find out, that nobody makes the pictures. */
export function NoPicturesNote() {
  const [isMissing, setMissing] = useState(false);

  useEffect(() => {
    let isOpen = true;
    loadInBackground(async () => {
      const { data } = await AiTryOnApi.fetchConfig();
      if (isOpen) setMissing(data.serviceFlag === 0);
    });
    return () => {
      isOpen = false;
    };
  }, []);

  return isMissing ? <GuideBanner title={t('aiTryOnNoPictures')} /> : null;
}
