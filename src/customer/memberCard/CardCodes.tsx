import { useCallback, useEffect, useState } from 'react';
import { Text } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import { useShopUpdates } from '../../message/useShopUpdates';
import { operation, type Rows } from '../../net/operation';
import { CardRow } from '../cardLists/CardRow';

interface CardCode {
  mobile: string;
  code: string;
  /** Whose number it is, if the shop knows him. */
  userName?: string;
}

const load = operation<Rows<CardCode>>('vx-mdm-cardCodes');

/** The codes of those who take the shop's card right now: no message brings them, so the shop's people do. */
export function CardCodes() {
  const theme = useTheme();
  const hint = { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 10 };
  const [codes, setCodes] = useState<CardCode[]>([]);
  const read = useCallback(async () => setCodes((await load()).data.rows ?? []), []);
  const follow = useCallback(() => loadInBackground(read), [read]);
  useEffect(() => {
    follow();
  }, [follow]);
  useShopUpdates(follow);
  if (!codes.length) return null;
  return (
    <>
      <Text style={hint}>{t('cardCodesHint')}</Text>
      {codes.map(({ mobile, code, userName }) => (
        <CardRow key={code} title={userName || mobile} lines={[userName && mobile]} figure={code} />
      ))}
    </>
  );
}
