export interface SessionUser {
  id: string
  name: string
  display_name?: string
  phone?: string | null
  type?: 'user'
  organizationId?: string | null
  organization_name?: string
  avatar?: string | null
  departments?: string[]
  department?: string
  secretary_ids?: string[]
  secretary_names?: string[]
  secretary_name?: string
  adEnabled?: boolean | null
  apkForce?: boolean | null
  iosForce?: boolean | null
  /** The server's names of the same flags, as some replies bring them. */
  ad_enabled?: boolean | null
  apk_force?: boolean | null
  ios_force?: boolean | null
  loginTime?: number
  expireTime?: number
  audienceType?: string | null
  professionType?: string | null
  medicalSystem?: string | null
}

export interface GuestUser {
  id: string
  name: string
  phone: string
  type: 'guest'
}

export type AppUser = SessionUser | GuestUser

export interface NotificationRecord {
  id: string
  title: string
  content: string
  notification_type: string
  is_read: boolean
  created_at: string
  extras?: Record<string, unknown> | null
}

export interface ConsultationMessage {
  /** "patient" is whoever the trainee talks to, "system" the result of a clinical action. */
  sender: 'doctor' | 'patient' | 'system'
  content: string
  timestamp?: string
  guided?: boolean
  canSpeak?: boolean
  audioUrl?: string
  kind?: string
  payload?: unknown
}

/** The disease modes that a department allows. */
export interface DepartmentModes {
  blind: boolean
  specified: boolean
}

export interface Disease {
  id?: string | number
  name: string
  department: string
  emoji?: string
  icon?: string
}

/** The simulated patient; the whole record travels, also what no page reads. */
export interface PatientProfile {
  id?: string | number
  _id?: string | number
  name?: string
  gender?: string
  age?: number | string | null
  age_months?: number | string | null
  difficulty?: string
  /** "expert" is a standard patient, everything else an AI patient. */
  patient_type?: string
  department?: string
  disease_name?: string
  family_history?: string
  personal_history?: string
  menstrual_history?: string
}

/** The opening in which the AI asks for the trainee. */
export interface GuidedState {
  active: boolean
  rounds_total: number
  rounds_done: number
}

/** What the trainee may read before the conversation. */
export interface ScenarioBriefing {
  title?: string
  student_note?: string
  sections?: { key: string; name: string; content: string }[]
}

export interface ForceUpgradeGate {
  required?: boolean
  platform?: string
  storeUrl?: string
  minVersion?: string
  apkUrl?: string
}

export type RefreshArea = 'consultations' | 'medicalCases' | 'exams' | 'assessments'
