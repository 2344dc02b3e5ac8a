// Vant's widgets stand on its base, which the app's own rules overrule.
import 'vant/es/style/base.css'
import './tokens.css'
import './base.css'
import './look.css'
