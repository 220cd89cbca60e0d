import { operation, type Rows } from '../../net/operation';

export interface AttendanceDay {
  id: number;
  nickName: string;
  shopName: string;
  inTime?: string;
  outTime?: string;
  /** Who else has signed in with the same phone. Only our own server says so. */
  phoneOf?: string[];
}

export interface Attendee {
  id: number;
  nickName: string;
  avatarUrl?: string;
  rem?: string;
  createdDate: string;
  staffId?: number;
  /** Of the record that he is linked to. */
  staffName?: string;
}

export interface MonthDay {
  bizDate: string;
  inTime?: string;
  outTime?: string;
  isLate: boolean;
  isEarly: boolean;
  isMissing: boolean;
}

export interface AttendanceRules {
  begin: string;
  end: string;
}

/** When the staff came and went. */
export const attendanceSvc = {
  stat: operation<Rows<AttendanceDay>>('vx-mdm-attendance-stat'),
  findEmployees: operation<Rows<Attendee>>('vx-mdm-attendance-findEmployees'),
  saveEmployee: operation('vx-mdm-attendance-saveEmployee'),
  month: operation<Rows<MonthDay>>('vx-mdm-attendance-month'),
  rules: operation<AttendanceRules>('vx-mdm-attendance-rules'),
  saveRules: operation('vx-mdm-attendance-saveRules'),
  code: operation<{ val: string; name: string }>('vx-mdm-attendance-code'),
};
