import { counted } from '../../core/texts/punctuation';
import type { BankCard } from './walletApi';

/** A bank card by its bank and the end of its number. */
export const cardText = ({ bankName = '', bankAccountNo = '' }: BankCard) =>
  bankName + counted(bankAccountNo.slice(-4));
