import {
  ALargeSmall, AppWindow, ArrowLeft, ArrowUp, ArrowsFromAxisHorizontal, BadgeJapaneseYen, BadgePercent, Banknote, Bell, Bird, Blocks, BookOpen, Boxes, BriefcaseBusiness,
  Bug, BuildingComplex, Calculator, CalendarCheck, CalendarDays, ChartColumn, ChartLine, Check, ChevronDown, ChevronRight, CircleCheck, CircleDot, CircleExclamationPoint,
  CircleQuestionMark, Clapperboard, Clock, CloudDownload, Coffee, Coins, Columns2, Compass, Component, Copy, CreditCard, Crown, EighthNote, Expand, Eye, EyeClosed,
  FilePenLine, FileText, Files, Folder, GalleryHorizontal, Gauge, Gift, Globe, HandCoins, Handshake, Headset, House, IdCard, Image, Inbox, KeyRound, Landmark, Layers,
  LayoutDashboard, LayoutGrid, LayoutTemplate, LetterB, Link, ListChecks, ListTodo, Lock, Map, MapPin, MapPinned, Megaphone, Menu, MessageCircleMore, MessageSquareText,
  MessagesSquare, Minus, Monitor, Moon, Network, Package, PanelLeftClose, PanelLeftOpen, PartyPopper, Pencil, PersonCycling, Phone, Plug, Plus, Power, Printer, QrCode,
  Radar, RadioTower, ReceiptText, RefreshCw, Rewind, Salad, Scan, ScrollText, Search, Server, Settings, Settings2, Shapes, Share2, ShieldCheck, ShieldPlus, ShoppingBag, ShoppingCart, Shrink,
  Smartphone, SmartphoneNfc, Sparkles, SquareCheck, Star, Store, Strikethrough, Sun, SunMoon, Table2, Tags, Terminal, TextAlignCenter, TextAlignEnd, TextAlignStart,
  TextCursorInput, ThumbsUp, Ticket, TicketPercent, Trash, TrendingDown, TrendingUp, TriangleExclamationPoint, Type, Underline, Upload, User, UserCog, UserRound, UserRoundCog,
  Users, UtensilsCrossed, Volume2, Wallet, WalletCards, X, Zap, ZoomIn,
} from 'lucide-static'

/**
 * The console's icons by the names that menus, captions and records use. All are drawn from one open family,
 * so marks of other companies (payment services, app stores) are told by a plain symbol, never by their logo.
 */
export const icons = {
  // Menus
  dashboard: LayoutDashboard, computer: Monitor, order: ReceiptText, store: Store, merchant: Store, goods: Package, member: Users, role: UserRoundCog, clerk: IdCard,
  delivery: PersonCycling, agent: Handshake, finance: Landmark, marketing: Megaphone, activity: BadgePercent, data: ChartColumn, statistics: ChartLine, file: Files, message: MessagesSquare,
  app: LayoutGrid, developer: Terminal, setting: Settings, zuzhi: Network, 'i-list': BookOpen, diy: LayoutTemplate, scene: Shapes, poster: Image, dispatch: Radar, map: Map,
  printer: Printer, device: Plug, table: UtensilsCrossed, queue: ListTodo, cashier: Calculator, coupon: TicketPercent, recharge: HandCoins, withdraw: Banknote, insurance: ShieldPlus,
  system: Server, log: ScrollText, notify: Megaphone,

  // Frames
  home: House, module: Boxes, refresh: RefreshCw, how: CircleQuestionMark, bell: Bell, bug: Bug, search: Search, light: Sun, dark: Moon, auto: SunMoon, fullscreen: Expand, 'exit-fullscreen': Shrink, size: ALargeSmall,
  download: CloudDownload, menu: Menu, fold: PanelLeftClose, unfold: PanelLeftOpen, back: ArrowLeft, rewind: Rewind, close: X, logout: Power, todo: ListChecks, box: Inbox, help: CircleQuestionMark,
  icon: CircleQuestionMark, more: ChevronRight, down: ChevronDown, add: Plus, remove: Minus, edit: Pencil, delete: Trash, link: Link, headset: Headset, thumb: ThumbsUp, gauge: Gauge, shield: ShieldCheck, signal: RadioTower, zoom: ZoomIn, done: Check,

  // Signing in
  user: User, password: KeyRound, mobile: Smartphone, verifyCode: ShieldCheck, eye: EyeClosed, 'eye-open': Eye,

  // Ways to pay and apps that orders come from
  wxpay: SmartphoneNfc, alipay: WalletCards, balance: Wallet, dcep: BadgeJapaneseYen, bank: CreditCard, wechat: MessageCircleMore, mpwx: Blocks, wxwork: BriefcaseBusiness, h5: Globe,
  appplus: Smartphone, tiktok: EighthNote, kuaishou: Clapperboard, qq: Bird, dingtalk: Zap,

  // Business matters
  'b-home': House, 'b-order': ReceiptText, 'b-mine': UserRound, 'b-location': MapPin, 'b-map-location': MapPinned, 'b-article': FileText, 'b-folder': Folder, 'b-feedback': MessageSquareText,
  'b-help': CircleQuestionMark, 'b-floor': BuildingComplex, 'b-collect': Star, 'b-person-setting': UserCog, 'b-settle': Handshake, 'b-wallet': Wallet, 'b-ticket': Ticket, 'b-task': ListChecks,
  'b-coffee': Coffee, 'b-tel': Phone, 'b-copy': Copy, 'b-scan': Scan, 'b-share': Share2, 'b-app': AppWindow, 'b-back': ArrowLeft, 'b-merchant': Store, 'b-goods': Package, 'b-cart': ShoppingCart,
  'b-search': Search, 'b-activity': BadgePercent, 'b-sign-in': CalendarCheck, 'b-hongbao': Gift, 'b-lucky': PartyPopper, 'b-vip': Crown, 'b-cashier': Calculator, 'b-mealCombo': Salad,
  'b-warn': TriangleExclamationPoint, 'b-fee': Coins, 'b-setting': Settings2, 'b-upload': Upload, 'b-finish': CircleCheck, 'b-price': BadgeJapaneseYen, 'b-withdraw': HandCoins,
  'store-tableManager': Table2, qrcode: QrCode, 'data-up': TrendingUp, 'data-down': TrendingDown, 'empty-data': Inbox,

  // Paid abilities
  ai: Sparkles, 'l-ins': ShieldPlus, 'l-pingan': ShieldCheck, 'l-amap': Compass, 'l-esign': FilePenLine, 'l-cps': ShoppingBag, 'l-cert': Lock,

  // Designers
  bold: LetterB, line: Strikethrough, underline: Underline, 'align-left': TextAlignStart, 'align-center': TextAlignCenter, 'align-right': TextAlignEnd, widget: Component, layer: Layers,
  pages: LayoutTemplate, links: Link, bd: LayoutGrid, 'form-address': MapPinned, 'form-order': ReceiptText, 'form-input': TextCursorInput, 'form-radio': CircleDot, 'form-checkbox': SquareCheck, 'form-number': Boxes,
  'form-upload': Upload, 'form-calendar': CalendarDays, 'form-time': Clock, gap: ArrowsFromAxisHorizontal, grid: LayoutGrid, title: Type, banner: GalleryHorizontal, single: Image, tags: Tags,
  parse: FileText, card: IdCard, notice: Volume2, alert: CircleExclamationPoint, merchantGroup: Store, goodsGroup: Package, advertise: Megaphone,
  'volume-fill': Volume2, 'column-line': Columns2, 'arrow-upward': ArrowUp, 'checkmark-circle': CircleCheck,
}
