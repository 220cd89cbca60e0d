import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { Text } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useShopUpdates } from '../../message/useShopUpdates';
import { operation, type Rows } from '../../net/operation';
import { CardRow } from '../cardLists/CardRow';

/** What somebody gets by his code. */
const BRINGS = { card: 'vipCard', claim: 'coupons', ticket: 'electronicTicket' } as const;

interface AskedCode {
  mobile: string;
  code: string;
  purpose: keyof typeof BRINGS;
  /** Whose number it is, if the shop knows him. */
  custId?: number;
  userName?: string;
}

interface Props {
  /** On a customer's own page stands no code of others. */
  custId?: number;
}

const load = operation<Rows<AskedCode>>('vx-mdm-cardCodes');

/** The codes of those who take the shop's card, coupons or receipts right now: where no message brings them, the shop's people do. */
export const AskedCodes = observer(function AskedCodes(props: Props) {
  return stores.commonStore.unreached.sms ? <Codes {...props} /> : null;
});

function Codes({ custId }: Props) {
  const theme = useTheme();
  const hint = { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 10 };
  const [codes, setCodes] = useState<AskedCode[]>([]);
  const read = useCallback(async () => setCodes((await load()).data.rows ?? []), []);
  const follow = useCallback(() => loadInBackground(read), [read]);
  useEffect(() => {
    follow();
  }, [follow]);
  useShopUpdates(follow);
  const shown = custId ? codes.filter((one) => one.custId === custId) : codes;
  if (!shown.length) return null;
  return (
    <>
      <Text style={hint}>{t('askedCodesHint')}</Text>
      {shown.map(({ mobile, code, userName, purpose }) => (
        <CardRow
          key={code}
          title={userName || mobile}
          lines={[userName && mobile, t(BRINGS[purpose])]}
          figure={code}
        />
      ))}
    </>
  );
}
