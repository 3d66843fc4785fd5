/** The rules of the account forms. Each validator returns the message of the first rule that fails, else null. */

import { numericDateTime } from '../../kit/display/time-text.ts';
import { ID_CARD_PATTERN } from '../../service/session/id-card.ts';

export interface ChangePhoneForm {
  newPhone: string;
  currentPhoneCode: string;
  newPhoneCode: string;
}

export interface PasswordForm {
  oldPassword: string;
  newPassword: string;
  confirmPassword: string;
}

export interface IdCardForm {
  name: string;
  idcard: string;
}

/**
 * Eleven digits that start with 1 and nothing around them: "12345678901" passes, while a country
 * prefix or a space inside fails.
 */
const PHONE_PATTERN = /^1\d{10}$/;
const VERIFICATION_CODE_PATTERN = /^\d{6}$/;
const PASSWORD_MIN_LENGTH = 6;

/**
 * Null for a rule that holds lets the ?? chains below go on to the next rule; the first message
 * ends the chain.
 */
const rule = (holds: boolean, message: string) => (holds ? null : message);
const isCode = (text: string) => VERIFICATION_CODE_PATTERN.test(text);

const validatePhone = (text: string): boolean => PHONE_PATTERN.test(text);

export const validateNewPhone = (text: string) => rule(validatePhone(text), '请输入新手机号');

export const validateCurrentPhoneCodeStep = (code: string) => rule(isCode(code), '请输入当前手机号 6 位验证码');

/**
 * Within the whole-form check the phone has already passed, so there only the code can still fail.
 */
const validateNewPhoneCodeStep = ({ newPhone, newPhoneCode }: ChangePhoneForm) =>
  validateNewPhone(newPhone) ?? rule(isCode(newPhoneCode), '请输入新手机号 6 位验证码');

/**
 * The order decides which message is seen. With a valid new phone, "12345" as current code and an
 * empty new code, the message is about the current code.
 */
export const validateChangePhoneForm = (form: ChangePhoneForm) =>
  validateNewPhone(form.newPhone) ??
  validateCurrentPhoneCodeStep(form.currentPhoneCode) ??
  validateNewPhoneCodeStep(form);

/**
 * The old password is checked for its length only; whether it is the right one cannot be known
 * here.
 */
export const validateChangePasswordForm = ({ oldPassword, newPassword, confirmPassword }: PasswordForm) =>
  rule(oldPassword.length >= PASSWORD_MIN_LENGTH, '请输入原密码') ??
  rule(newPassword.length >= PASSWORD_MIN_LENGTH, '新密码至少 6 位') ??
  rule(newPassword === confirmPassword, '两次输入的新密码不一致');

/**
 * The old password is left out, because the form for a first password has no field for it and it
 * stays empty.
 */
export const validateSetPasswordForm = ({ newPassword, confirmPassword }: PasswordForm) =>
  rule(newPassword.length >= PASSWORD_MIN_LENGTH, '密码至少 6 位') ??
  rule(newPassword === confirmPassword, '两次输入的密码不一致');

/**
 * The name is trimmed just for this test, so the caller has to trim it again before sending it.
 */
export const validateIdCardForm = ({ name, idcard }: IdCardForm) =>
  rule(name.trim() !== '', '请输入真实姓名') ?? rule(ID_CARD_PATTERN.test(idcard), '请输入正确的身份证号');

export const validateUnbindCode = (code: string) => rule(isCode(code), '请输入 6 位验证码');

/** Throws a validator's message, if there is one. */
export function requireValid(message: string | null): void {
  // Throwing ends the calling save before its request is made.
  if (message) throw new Error(message);
}

/** "2026/03/09 08:05" in local time; empty for an invalid time. */
export const formatAccountDeletionTime = (text = ''): string => numericDateTime(new Date(text));
