const EMAIL_ADDRESS = /^[^\s@,;<>()"]+@[^\s@,;<>()".]+(\.[^\s@,;<>()".]+)+$/;

const checks: Record<string, (value: string, limit: number) => boolean> = {
  required: (value) => value.trim() !== '',
  email: (value) => EMAIL_ADDRESS.test(value),
  min: (value, limit) => value.length >= limit,
  max: (value, limit) => value.length <= limit,
};

/** Whether a form's value keeps all of its rules, such as "required|min:6"; `validationPatterns` names some. */
export function passesRules(value: string | null | undefined, rules: string): boolean {
  return rules.split('|').every((rule) => {
    const [name = '', limit] = rule.split(':');
    return checks[name]!(value ?? '', Number(limit));
  });
}
